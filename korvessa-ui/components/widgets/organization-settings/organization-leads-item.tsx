/*
 * Builds the menu entries for one lead: opening the details, going to the person's page and, for
 * somebody other than the reader, the buttons for a message and a meeting. The entries come back
 * as a keyed array, so the caller decides how to lay them out and where. Opening the details is
 * left to the caller's callbacks, while the way to the person's page goes through the router
 * directly.
 */
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { ScheduleMeetingButton } from "korvessa-ui/components/shared/cards/buttons/schedule-meeting";
import { SendMessageButton } from "korvessa-ui/components/shared/cards/buttons/send-message";
import type { Member } from "korvessa-ui/components/shared/controls/permissions";
import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Community } from "korvessa-ui/contexts/community";
import { APP_PATHS } from "korvessa-utilities/constants/app-paths";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import type { MouseEvent, ReactNode } from "korvessa-vendor/react";
import { FormattedMessage } from "korvessa-vendor/react-intl";

type Lead = RecordIn<"leads">;

type LinkProps = Readonly<{
  className?: string | undefined;
  appRouter: Pick<AppRouter, "push" | "url">;
  recipientId: string;
  onClick?: ((event: MouseEvent) => void) | undefined;
}>;

/** Leads from a row, which has a click of its own, to the person's page. */
export function ViewLeadProfileLink({ className, appRouter, recipientId, onClick }: LinkProps) {
  // Holds back the link's own navigation and keeps the click from the row around it. The caller's
  // onClick runs before the router moves, while the present page is still there.
  const open = (event: MouseEvent): void => {
    event.preventDefault();
    event.stopPropagation();
    onClick?.(event);
    // The address is built anew from the people path and the person's id, and the present query is
    // dropped, so that filters of the list do not follow to the person's page.
    appRouter.push(
      appRouter.url((at) => at.reset(APP_PATHS.PEOPLE, { keepQuery: false }).move(recipientId).value),
    );
  };
  return (
    <AppLink className={className} onClick={open}>
      <FormattedMessage id="view.profile" defaultMessage="View profile" />
    </AppLink>
  );
}

type Actions = Readonly<{
  community: Community;
  /** The reader's. */
  peopleProfile: (Member & Readonly<{ personId?: string | undefined }>) | null | undefined;
  lead: Lead;
  leadPersonId: string;
  onRowClick: (lead: Lead) => void;
  setVisiblePopover: (isVisible: boolean) => void;
  setCurrentRecipient?: ((personId: string) => void) | undefined;
  appRouter: AppRouter;
  className?: string;
}>;

/** What can be done with a lead. */
export function buildLeadActions({
  community,
  peopleProfile: profile,
  lead,
  leadPersonId: recipientId,
  onRowClick,
  setVisiblePopover,
  setCurrentRecipient,
  appRouter,
  className = "",
}: Actions): ReactNode[] {
  // Hides the popover first and then hands the lead to the caller. The click is not stopped here:
  // in the table of visitors the menu's cell does that, otherwise the row's own handler would call
  // onRowClick a second time.
  const open = (event: MouseEvent): void => {
    event.preventDefault();
    setVisiblePopover(false);
    onRowClick(lead);
  };
  // Shared by both contact buttons, so that they speak of the same recipient. The lead's profile
  // is looked up once, when the list is built.
  const about = { community, appRouter, profile, recipient: lead.getProfile(), recipientId, className };
  // A reader who is the lead gets no contact buttons, as they would write to themselves.
  const isOther = profile?.personId !== recipientId && !isAdmin;
  return [
    <AppLink key="details" className={className} onClick={open}>
      <FormattedMessage id="open.lead.details" defaultMessage="Open lead details" />
    </AppLink>,
    <ViewLeadProfileLink
      key="profile"
      className={className}
      appRouter={appRouter}
      recipientId={recipientId}
    />,
    ...(isOther
      ? [
          <SendMessageButton
            key="message"
            {...about}
            setCurrentRecipient={setCurrentRecipient}
            setVisible={setVisiblePopover}
          />,
          <ScheduleMeetingButton key="meeting" {...about} backAfterSubmit />,
        ]
      : []),
  ];
}

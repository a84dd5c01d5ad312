/*
 * Draws a link that opens the form for a meeting with the recipient, or nothing if the permissions
 * do not allow the request. A click runs the caller's `onClick` first and then goes on through the
 * router.
 */
import { AppLink } from "korvessa-ui/components/shared/app-link";
import type { CardButtonProps } from "korvessa-ui/components/shared/cards/buttons/button";
import { mayRequestMeeting } from "korvessa-ui/components/shared/controls/permissions";
import type { Member, Recipient } from "korvessa-ui/components/shared/controls/permissions";
import { handleNewMeeting } from "korvessa-ui/components/shared/controls/router-helpers";
import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import type { Community } from "korvessa-ui/contexts/community";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { Fragment } from "korvessa-vendor/react";
import type { MouseEvent } from "korvessa-vendor/react";
import { FormattedMessage } from "korvessa-vendor/react-intl";

type Props = CardButtonProps &
  Readonly<{
    community: Community;
    appRouter: Pick<AppRouter, "push">;
    profile: Member | null | undefined;
    recipient: Recipient | null | undefined;
    /**
     * Goes to the form, while `recipient` serves only to decide whether the link is shown.
     */
    recipientId: string;
    /** Comes back to this page when the meeting has been asked for. */
    backAfterSubmit?: boolean;
    /**
     * For a link inside something that takes clicks itself, which would otherwise get this one
     * too.
     */
    stopPropagation?: boolean;
  }>;

/** Opens the form for a private meeting. */
export function ScheduleMeetingButton({
  Wrapper = Fragment,
  community,
  appRouter,
  profile,
  recipient,
  recipientId,
  backAfterSubmit = false,
  stopPropagation = false,
  onClick,
  children = <FormattedMessage id="schedule.meeting" defaultMessage="Schedule meeting" />,
  className,
}: Props) {
  // The hook must run before the early return, since React needs the same hooks on every render.
  const isAllowed = useTracker(() => mayRequestMeeting(community, community._id, profile, recipient));
  if (!isAllowed) return null;
  // The link's default action is prevented first, so the browser does not follow it as well.
  // `handleNewMeeting` returns a handler, hence the second pair of parentheses that calls it.
  const open = (event: MouseEvent): void => {
    event.preventDefault();
    if (stopPropagation) event.stopPropagation();
    onClick?.(event);
    handleNewMeeting(appRouter, recipientId, backAfterSubmit)();
  };
  return (
    <Wrapper>
      <AppLink className={className} onClick={open}>
        {children}
      </AppLink>
    </Wrapper>
  );
}

export default ScheduleMeetingButton;

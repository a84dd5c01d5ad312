/*
 * Draws a link that leads to the form for a private meeting, with the recipient already filled in.
 * The viewer and the recipient come from recipientAware; the permission is then worked out, and
 * the control either vanishes, stands there disabled with an explanation, or opens the form
 * through the router.
 */
import { ControlLink } from "korvessa-ui/components/shared/controls/control-link";
import type { ControlLooks } from "korvessa-ui/components/shared/controls/control-link";
import { mayRequestMeeting } from "korvessa-ui/components/shared/controls/permissions";
import type { Member } from "korvessa-ui/components/shared/controls/permissions";
import { recipientAware } from "korvessa-ui/components/shared/controls/recipient";
import { handleNewMeeting } from "korvessa-ui/components/shared/controls/router-helpers";
import type AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import type { Community } from "korvessa-ui/contexts/community";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { FormattedMessage } from "korvessa-vendor/react-intl";

export { mayRequestMeeting as isAllowed } from "korvessa-ui/components/shared/controls/permissions";

type Props = ControlLooks &
  Readonly<{
    community: Community;
    personId: string | null | undefined;
    profile?: Member | undefined;
    recipientId?: string | null | undefined;
    recipient?: RecordIn<"people-profiles"> | undefined;
    appRouter: AppRouter;
    /** Comes back to this page when the meeting has been asked for. */
    backAfterSubmit?: boolean | undefined;
    /** Whoever shows the control has asked for the right already. */
    allowScheduleMeeting?: boolean | undefined;
  }>;

/** Opens the form for a private meeting with the person of the page. */
export const SchedulePrivateMeetingControl = recipientAware(function SchedulePrivateMeetingControl({
  community,
  personId,
  profile,
  recipientId,
  recipient,
  appRouter,
  backAfterSubmit = false,
  allowScheduleMeeting = false,
  ...looks
}: Props) {
  // A caller that sets allowScheduleMeeting skips the permission check, which is then not
  // evaluated at all. The hook has to stay above the early return, since hooks must run in the
  // same order on every render.
  const isAllowed = useTracker(
    () => allowScheduleMeeting || mayRequestMeeting(community, community._id, profile, recipient),
  );
  // The caller's allowance replaces only the permission. A viewer without an id, a missing
  // recipient and a meeting with oneself still hide the control.
  if (!personId || !recipientId || recipientId === personId || !isAllowed) return null;
  // Without a profile, or with one that lacks this method, the allowance counts as not used up. A
  // used-up one keeps the control visible but takes away its handler, so that the tooltip can say
  // why. Otherwise handleNewMeeting only builds the handler during the render; the router moves on
  // the click.
  const isUsedUp = Boolean(profile?.cannotRequestPrivateMeeting?.());
  return (
    <ControlLink
      {...looks}
      icon="fal fa-handshake-alt"
      enableLink={!isUsedUp}
      tooltip={isUsedUp ? "You have requested as many private meetings as you can" : undefined}
      onClick={isUsedUp ? undefined : handleNewMeeting(appRouter, recipientId, backAfterSubmit)}
    >
      <FormattedMessage id="schedule.meeting" defaultMessage="Schedule meeting" />
    </ControlLink>
  );
});

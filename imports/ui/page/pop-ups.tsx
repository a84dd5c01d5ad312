import { FlashesContainer } from "korvessa-ui/containers/shared/flashes/flashes";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { TalkNowPopupContainer } from "korvessa-ui/containers/talk-now/popup";
import type { Community } from "korvessa-ui/contexts/community";
import { useFlashNotificationsPopups } from "korvessa-ui/hooks/use-flash-notifications-popups";
import { useGamificationPopup } from "korvessa-ui/hooks/use-gamification-notification";
import { useSnoozedNotifications } from "korvessa-ui/hooks/use-snoozed-notifications";

type Props = Readonly<{ community: Community; profile: RecordIn<"people-profiles"> }>;

/**
 * Tells a member on every page of new notifications, of those that they have put off, of points that they earn, of
 * jobs that have ended, and of calls between visitors and booths.
 */
export default function PopUps({ community, profile }: Props) {
  useFlashNotificationsPopups({ profile, community });
  useSnoozedNotifications();
  useGamificationPopup({ profile, community });
  return (
    <>
      <FlashesContainer />
      <TalkNowPopupContainer community={community} profile={profile} />
    </>
  );
}

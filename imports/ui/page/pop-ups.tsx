import { FlashesContainer } from "korvessa-ui/containers/shared/flashes/flashes";
import type { Community } from "korvessa-ui/contexts/community";
import { useFlashNotificationsPopups } from "korvessa-ui/hooks/use-flash-notifications-popups";
import { useGamificationPopup } from "korvessa-ui/hooks/use-gamification-notification";
import { useSnoozedNotifications } from "korvessa-ui/hooks/use-snoozed-notifications";

type Props = Readonly<{ community: Community; profile: Readonly<{ _id: string }> }>;

/**
 * Tells a member on every page of new notifications, of those that they have put off, of points that they earn, and
 * of jobs that have ended.
 */
export default function PopUps({ community, profile }: Props) {
  useFlashNotificationsPopups({ profile, community });
  useSnoozedNotifications();
  useGamificationPopup({ profile, community });
  return <FlashesContainer />;
}

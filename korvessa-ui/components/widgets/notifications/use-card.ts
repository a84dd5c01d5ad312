import type { CardInput, CardModel } from "korvessa-ui/components/widgets/notifications/builders/card-model";
import { buildNotification } from "korvessa-ui/components/widgets/notifications/builders/utils";
import { countActions, countClicks } from "korvessa-ui/components/widgets/notifications/count-clicks";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { AppDispatch } from "korvessa-ui/store-state";
import { TYPES } from "korvessa-utilities/constants/notifications";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { useIntl } from "korvessa-vendor/react-intl";

/** The card of a notification. That of an invitation follows what becomes of the invitation. */
export function useCard(input: CardInput, dispatch: AppDispatch | undefined): CardModel {
  const { formatMessage } = useIntl();
  return useTracker(() => {
    if ("recipientPersonId" in input && input.type === TYPES.MEETING_PRIVATE && input.meetingId) {
      const { recipientPersonId: personId, meetingId } = input;
      subscribe("meetings/memberships#byOwner", { personId, meetingIds: [meetingId] });
      subscribe("meetings/meetings#byIds", { ids: [meetingId] });
    }
    const card = buildNotification(input, dispatch, formatMessage);
    return "recipientPersonId" in input ? countClicks(card) : countActions(card);
  }, [input, dispatch, formatMessage]);
}

/*
 * Turns a notification or another card input into the model that a card shows, and wraps it so
 * that its use is counted. For private meetings it first subscribes to the meeting and the
 * recipient's membership, inside the tracker that also builds the card.
 */
import type { CardInput, CardModel } from "korvessa-ui/components/widgets/notifications/builders/card-model";
import { OF_PRIVATE_MEETINGS } from "korvessa-ui/components/widgets/notifications/builders/meetings-builder";
import { buildNotification } from "korvessa-ui/components/widgets/notifications/builders/utils";
import { countActions, countClicks } from "korvessa-ui/components/widgets/notifications/count-clicks";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { AppDispatch } from "korvessa-ui/store-state";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { useIntl } from "korvessa-vendor/react-intl";

/** The card of a notification. What it says of a private meeting follows what becomes of that. */
export function useCard(input: CardInput, dispatch: AppDispatch | undefined): CardModel {
  const { formatMessage } = useIntl();
  return useTracker(() => {
    // The test for recipientPersonId also narrows the type, so it has to come first. Without a
    // meeting id there is nothing to subscribe to.
    if ("recipientPersonId" in input && OF_PRIVATE_MEETINGS.includes(input.type) && input.meetingId) {
      const { recipientPersonId: personId, meetingId } = input;
      subscribe("meetings/memberships#byOwner", { personId, meetingIds: [meetingId] });
      subscribe("meetings/meetings#byIds", { ids: [meetingId] });
    }
    const card = buildNotification(input, dispatch, formatMessage);
    // Inputs with a recipient get their clicks counted, the others their actions.
    return "recipientPersonId" in input ? countClicks(card) : countActions(card);
  }, [input, dispatch, formatMessage]);
}

/*
 * Wraps the handlers of a card so that clicks are sent to analytics before the original handler
 * runs. The card passed in isn't changed; a copy with new handlers is returned.
 */
import type { CardModel } from "korvessa-ui/components/widgets/notifications/builders/card-model";
import { sendEventToAnalytics } from "korvessa-utilities/common/google-analytics";
import { isAndroid, isIOS } from "korvessa-utilities/common/native";
import {
  NOTIFICATION_ACTIONS,
  NOTIFICATION_ANALYTICS_ACTIONS,
} from "korvessa-utilities/constants/notifications";
import { valuesOf } from "korvessa-utilities/constants/table";
import { getCookieScopeOrNull } from "korvessa-utilities/lib/scope/client-scope";

const { BODY_CLICK, OPEN_NOTIFICATION_CENTER } = NOTIFICATION_ANALYTICS_ACTIONS;

function count(event: string): void {
  // Without a scope the event is still sent, only with no community.
  const communityId = getCookieScopeOrNull()?.communityId;
  sendEventToAnalytics(event, { communityId, isIos: isIOS(), isAndroid: isAndroid() });
}

export const countOpening = (): void => count(OPEN_NOTIFICATION_CENTER);

/** Has the analytics know which of a card's buttons are used. */
export const countActions = ({ actions, ...card }: CardModel): CardModel => ({
  ...card,
  ...(actions && {
    actions: actions.map((action) => ({
      ...action,
      onClick: (around) => {
        // An action whose type isn't among the known ones still runs, but isn't counted.
        const type = valuesOf(NOTIFICATION_ACTIONS).find((each) => each === action.type);
        if (type) count(NOTIFICATION_ANALYTICS_ACTIONS[type]);
        action.onClick(around);
      },
    })),
  }),
});

/** The same, and whether the card itself is followed. */
export const countClicks = (card: CardModel): CardModel => ({
  ...countActions(card),
  // Set even where the card had no handler, so a wrapped card has an `onClick` in any case.
  onClick: () => {
    count(BODY_CLICK);
    card.onClick?.();
  },
});

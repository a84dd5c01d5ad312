/*
 * Shows a flash or notification as a card that can stand outside the application's React tree, and
 * so brings its own store, texts and styles. Each of these may be missing early on, and each has a
 * plainer substitute. The payload and dispatch pass down through the texts and the choice of look
 * to the card, where the payload is made into a card model.
 */
import { findCollection } from "korvessa-platform/collection/registry";
import { close } from "korvessa-ui/actions/flashes";
import type { FlashPayload } from "korvessa-ui/actions/flashes";
import { Card } from "korvessa-ui/components/shared/cards/card";
import NotificationCard from "korvessa-ui/components/shared/cards/notification-card";
import type { CardInput } from "korvessa-ui/components/widgets/notifications/builders/card-model";
import { useCard } from "korvessa-ui/components/widgets/notifications/use-card";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { withWidgetData } from "korvessa-ui/composers/with-widget-data/with-widget-data";
import { DateTimeLocaleProvider } from "korvessa-ui/contexts/date-time-locale";
import { CustomIntlProvider } from "korvessa-ui/i18n/custom-intl-provider";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import type { AppDispatch, AppStore } from "korvessa-ui/store-state";
import { compose } from "korvessa-ui/util/compose/composer";
import { CARD_TYPES } from "korvessa-utilities/constants/card";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import WIDGETS from "korvessa-utilities/constants/widgets";
import { clsx } from "korvessa-vendor/clsx";
import { Suspense } from "korvessa-vendor/react";
import type { PropsWithChildren } from "korvessa-vendor/react";
import { IntlProvider } from "korvessa-vendor/react-intl/provider";
import { Provider } from "korvessa-vendor/react-redux";

declare global {
  /** The page's store, for code outside its components. */
  var reduxStore: AppStore | undefined;
}

type Props = Readonly<{
  payload: CardInput;
  dispatch: AppDispatch | undefined;
  styleName: StyleName;
}>;

/**
 * The same markup serves both looks; only `styleName` differs, coming from the widget's
 * configuration or from `plainly`.
 */
function CardInNotice({ payload, dispatch, styleName }: Props) {
  const notification = useCard(payload, dispatch);
  // A card model may come without an id. The default keeps it a string for both the item and the
  // closing of the flash.
  const { _id = "" } = notification;
  return (
    <ul {...styleName("notificationsWrapper")}>
      <li data-cy={notification.dataCy}>
        <Card
          item={{ _id }}
          type={CARD_TYPES.NOTIFICATION}
          Component={NotificationCard}
          className="m-notification"
          nested
          fromReducer
          notification={notification}
          styleName={styleName}
          onOpen={() => void dispatch?.(close(_id))}
        />
      </li>
    </ul>
  );
}

/**
 * Composed once, outside of any component: doing so during a render would give React a new
 * component type each time and remount the card.
 */
const Styled = compose(withWidgetData({ widgetComponentName: "Notifications" }), styleNames())(CardInNotice);

/** Before the community is there, and where it has no list of notifications, the page's own look has to do. */
const plainly: StyleName = (_part, ...classNames) => ({
  className: clsx("notice-card", classNames),
});

function InLook({ payload, dispatch }: Omit<Props, "styleName">) {
  // The collection itself may not be registered yet, hence the optional call. The query uses no
  // props, so its list of dependencies is empty.
  const widget = useTracker(
    () =>
      findCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS)?.findOne(
        { widgetType: WIDGETS.NOTIFICATIONS },
        { fields: { _id: 1, communityId: 1 } },
      ),
    [],
  );
  // Used twice: as the whole answer where there is no widget, and as the fallback while the styled
  // card is loading, so the notice can be read meanwhile.
  const plain = <CardInNotice payload={payload} dispatch={dispatch} styleName={plainly} />;
  // The styled card needs the widget's id and its community, so a configuration without a
  // community counts as none.
  if (!widget?.communityId) return plain;
  const { _id: widgetConfigId, communityId } = widget;
  return (
    <Suspense fallback={plain}>
      <Styled {...{ widgetConfigId, communityId, payload, dispatch }} />
    </Suspense>
  );
}

/** A flash may have to be shown before anything else is there. */
const Texts = ({ children }: PropsWithChildren) =>
  findCollection(COLLECTIONS_NAMES.TERMS) ? (
    <CustomIntlProvider>
      <DateTimeLocaleProvider>{children}</DateTimeLocaleProvider>
    </CustomIntlProvider>
  ) : (
    <IntlProvider locale="en">{children}</IntlProvider>
  );

/** A flash or a notification as a card. Notices stand outside of the application's own tree. */
export default function NotificationCardWrapper({ payload }: Readonly<{ payload: FlashPayload }>) {
  // Read at each render and not subscribed to: a store that is set later is noticed only when this
  // renders again.
  const store = globalThis.reduxStore;
  const card = (
    <Texts>
      <InLook payload={payload} dispatch={store?.dispatch} />
    </Texts>
  );
  // Without a store there is no dispatch either, so the card is shown but opening it closes
  // nothing.
  return store ? <Provider store={store}>{card}</Provider> : card;
}

/*
 * Lists the messages sent to the reader as notification cards, or says why there are none. A
 * reader who is not signed in gets an invitation to sign in, whatever logs are passed; a signed-in
 * reader gets either an empty state or the list. In the list, each Sent looks up the notification
 * that belongs to its run log and builds the card from both.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { SignInLink } from "korvessa-ui/components/signin/sign-in-link";
import { Card } from "korvessa-ui/components/shared/cards/card";
import NotificationCard from "korvessa-ui/components/shared/cards/notification-card";
import { EmptyState } from "korvessa-ui/components/shared/empty-state";
import { getDefaultCampaignGalleryHeading } from "korvessa-ui/components/shared/widget-headings";
import { buildNotification } from "korvessa-ui/components/widgets/notifications/builders/utils";
import { WidgetFrame } from "korvessa-ui/components/widgets/widget-frame";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import { CARD_TYPES } from "korvessa-utilities/constants/card";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import type { Modality } from "korvessa-utilities/constants/communication/modality";
import { FormattedMessage, useIntl } from "korvessa-vendor/react-intl";

type RunLog = RecordIn<"communication-campaignRunLogs">;

type Props = WidgetViewProps<"CampaignsGallery"> &
  Readonly<{
    /**
     * Used twice: for the default heading, when the configuration has none or an empty one, and
     * for building each card.
     */
    modality: Modality;
    /**
     * Undefined is treated like an empty list, so a signed-in reader sees the message that there
     * are no bulletins.
     */
    campaignRunLogs?: readonly RunLog[] | undefined;
    /**
     * Null and undefined count as not signed in, just as false does.
     */
    loggedIn: boolean | null | undefined;
  }>;

/** What was sent, as the card of its notification, which may be gone itself. What has no text has no card. */
function Sent({
  log,
  modality,
  styleName,
}: Readonly<{ log: RunLog; modality: Modality; styleName: StyleName }>) {
  // The lookup goes by the run log's id inside the notification's campaignData. Being tracked, it
  // runs again when the collection's answer changes, so a notification that arrives later updates
  // its card; the dependency restarts it when the row is given another log.
  const notification = useTracker(
    () =>
      getCollection(COLLECTIONS_NAMES.NOTIFICATIONS).findOne({ "campaignData.campaignRunLogId": log._id }),
    [log._id],
  );
  // The notification may be undefined here. The log is passed along so that a card can still be
  // built from what was sent.
  const card = buildNotification(notification, undefined, undefined, modality, log);
  // The check comes after the hook, which must run on each render, and it returns nothing at all,
  // so no empty list item is left behind.
  if (!card.title) return null;
  return (
    <li>
      <Card
        item={{ _id: card._id ?? log._id }}
        type={CARD_TYPES.NOTIFICATION}
        Component={NotificationCard}
        className="m-notification"
        nested
        styleName={styleName}
        notification={card}
      />
    </li>
  );
}

/**
 * Kept apart as a component so that useIntl is called only when the invitation is drawn. The title
 * and the text are formatted to strings because EmptyState takes them as props, while the link's
 * label can be an element.
 */
function SignInFirst({ styleName }: Readonly<{ styleName: StyleName }>) {
  const { formatMessage } = useIntl();
  return (
    <EmptyState
      icon="fal fa-bell"
      title={formatMessage({ id: "no.bulletins", defaultMessage: "No bulletins" })}
      text={formatMessage({
        id: "sign.in.to.see.the.latest.bulletins",
        defaultMessage: "Sign in to see the latest bulletins",
      })}
      styleName={styleName}
    >
      <SignInLink {...styleName("button", "m-primary")}>
        <FormattedMessage id="sign.in" defaultMessage="Sign in" />
      </SignInLink>
    </EmptyState>
  );
}

/** The latest that the organisers have sent to the reader. */
export const CampaignsGalleryWidget = styleNames()(
  ({ styleName, tagName, style, widgetConfig, modality, campaignRunLogs = [], loggedIn }: Props) => (
    <WidgetFrame styleName={styleName} tagName={tagName} style={style}>
      <h1>{widgetConfig.heading || getDefaultCampaignGalleryHeading({ modality })}</h1>
      <div {...styleName("notifications")}>
        {!loggedIn && <SignInFirst styleName={styleName} />}
        {loggedIn && campaignRunLogs.length === 0 && (
          <EmptyState icon="fal fa-bell" title="You have no bulletins" styleName={styleName} />
        )}
        {loggedIn && campaignRunLogs.length > 0 && (
          <ul {...styleName("notificationsWrapper")}>
            {campaignRunLogs.map((log) => (
              <Sent key={log._id} log={log} modality={modality} styleName={styleName} />
            ))}
          </ul>
        )}
      </div>
    </WidgetFrame>
  ),
);

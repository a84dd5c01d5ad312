/*
 * Builds a card model from the short fields of a campaign and draws it as the single entry of a
 * notifications list. It goes through the same `Card` and `NotificationCard` components with the
 * `styleName` it is given, and its handlers do nothing. Missing texts and pictures get
 * placeholders, so a half-filled form already gives a whole card.
 */
import { randomId } from "korvessa-platform/random";
import { Card } from "korvessa-ui/components/shared/cards/card";
import NotificationCard from "korvessa-ui/components/shared/cards/notification-card";
import { RenderHtml } from "korvessa-ui/components/shared/render-html";
import type { CardModel } from "korvessa-ui/components/widgets/notifications/builders/card-model";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { imageUrlOf } from "korvessa-ui/containers/shared/communication/short-form";
import type { ShortForm } from "korvessa-ui/containers/shared/communication/short-form";
import type { Community } from "korvessa-ui/contexts/community";
import { CARD_TYPES } from "korvessa-utilities/constants/card";
import { NOTIFICATION_ACTIONS, TYPES } from "korvessa-utilities/constants/notifications";
import { decode } from "korvessa-vendor/html-entities";

type Props = ShortForm &
  Readonly<{
    /** The classes of an icon, for a campaign without a picture. */
    shortFormIcon?: string | undefined;
    community: Community;
    styleName: StyleName;
  }>;

/**
 * Fills the handlers that the card model carries for click, dismissal and the button, so that
 * using them in the preview changes nothing.
 */
const doNothing = (): void => {};

/** The card by which the campaign shows up in the app. */
function toCard({ community, shortFormIcon, shortFormCtaLabel, ...campaign }: Props): CardModel {
  const image = imageUrlOf(campaign);
  // `||` makes empty strings count as missing, so a cleared subject brings "Dummy title" back. The
  // model carries either `image` or `icon`, not both: a picture that cannot be read leads to the
  // icon. Without a button label the key `actions` is left out altogether.
  return {
    _id: randomId(),
    type: TYPES.CAMPAIGN,
    headerText: community.name,
    title: decode(campaign.shortFormSubject || "Dummy title"),
    description: <RenderHtml as="span" html={campaign.shortFormContent || "Dummy description"} />,
    ...(image ? { image } : { icon: shortFormIcon || "far fa-bell" }),
    isUnread: true,
    onClick: doNothing,
    onDismiss: doNothing,
    createdAt: new Date(),
    ...(shortFormCtaLabel && {
      actions: [{ text: shortFormCtaLabel, type: NOTIFICATION_ACTIONS.CUSTOM, onClick: doNothing }],
    }),
  };
}

/** A campaign as its readers see it in the app. */
function DesktopPreview(props: Props) {
  const { styleName } = props;
  // Made anew at each render, with a new call for the id and the present time, so nothing should
  // count on either staying the same.
  const notification = toCard(props);
  return (
    <ul {...styleName("notificationsWrapper")}>
      <li>
        <Card
          item={{ _id: notification._id ?? "" }}
          type={CARD_TYPES.NOTIFICATION}
          Component={NotificationCard}
          className="m-notification"
          nested
          styleName={styleName}
          notification={notification}
        />
      </li>
    </ul>
  );
}

/**
 * The caller passes `css` while the component reads `styleName`; this wrapper stands between the
 * two.
 */
export default styleNames()(DesktopPreview);

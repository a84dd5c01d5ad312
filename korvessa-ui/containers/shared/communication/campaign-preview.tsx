/*
 * Picks between two previews of a campaign by `modality`: an e-mail drawn right here, or a
 * notification. The notification path first looks up the id of a widget config of the
 * notifications type and hands it to a wrapped component. That component then chooses by
 * `previewMode` between the card in the app and the phone's notification. Both get the same short
 * fields, but the card also takes the community and `css`, while the phone needs no more than the
 * community's id.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { RenderHtml } from "korvessa-ui/components/shared/render-html";
import { withWidgetData } from "korvessa-ui/composers/with-widget-data/with-widget-data";
import type { PartProps } from "korvessa-ui/composers/with-widget-data/get-css-styles-builder";
import DesktopPreview from "korvessa-ui/containers/shared/communication/desktop-preview";
import { MobileNotificationPreview } from "korvessa-ui/containers/shared/communication/mobile-preview";
import type { ShortForm } from "korvessa-ui/containers/shared/communication/short-form";
import type { Community } from "korvessa-ui/contexts/community";
import { useTracker } from "korvessa-ui/hooks/use-tracker";
import {
  PREVIEW_MODALITY_LONG_FORM,
  PREVIEW_MODALITY_SHORT_FORM,
} from "korvessa-utilities/constants/campaign-preview";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { PREVIEW_MODES } from "korvessa-utilities/constants/devices";
import WIDGETS from "korvessa-utilities/constants/widgets";
import { decode } from "korvessa-vendor/html-entities";

type LongForm = Readonly<{
  /** May hold HTML entities. */
  longFormSubject?: string | null | undefined;
  longFormContent?: string | null | undefined;
}>;

type Short = ShortForm &
  Readonly<{
    shortFormIcon?: string | undefined;
    /** One of `PREVIEW_MODES`: the card in the app, or a phone's notification. */
    previewMode?: string | undefined;
  }>;

export type CampaignPreviewProps = LongForm &
  Short &
  Readonly<{
    /** Which form is shown. */
    modality?: string | undefined;
  }>;

type ShortProps = Short & Readonly<{ community: Community; css: (part: string) => PartProps | undefined }>;

/**
 * A mode other than `DESKTOP`, an unset one included, ends at the phone's notification.
 */
const ShortPreview = withWidgetData({ widgetComponentName: "Notifications" })(
  ({ previewMode, community, css, ...campaign }: ShortProps) =>
    previewMode === PREVIEW_MODES.DESKTOP ? (
      <DesktopPreview {...campaign} community={community} css={css} />
    ) : (
      <MobileNotificationPreview {...campaign} communityId={community._id} />
    ),
);

/** Notifications look as the community's list of them does. */
function InLookOfNotifications(props: Short) {
  const widgetConfigId = useTracker(
    () => getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).findOne({ widgetType: WIDGETS.NOTIFICATIONS })?._id,
    [],
  );
  // Without a config there is no id to take the look from, so nothing is drawn.
  if (!widgetConfigId) return null;
  return <ShortPreview {...props} widgetConfigId={widgetConfigId} />;
}

/** A campaign as those see it who receive it: as an e-mail, or as a notification. */
export function CampaignPreview({
  modality,
  longFormSubject,
  longFormContent,
  ...short
}: CampaignPreviewProps) {
  if (modality === PREVIEW_MODALITY_SHORT_FORM) return <InLookOfNotifications {...short} />;
  // An unset or unknown modality still shows the e-mail as long as there is a subject or a
  // content. The long-form modality itself draws the frame even when both are empty, with nothing
  // after "Subject: ".
  if (modality !== PREVIEW_MODALITY_LONG_FORM && !longFormSubject && !longFormContent) return null;
  return (
    <div className="preview_email">
      <h2 className="campaign-subject">Subject: {decode(longFormSubject ?? "")}</h2>
      <RenderHtml keepsLayout html={longFormContent} />
    </div>
  );
}

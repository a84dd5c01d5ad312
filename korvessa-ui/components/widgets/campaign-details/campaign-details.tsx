/*
 * Shows one sent message, with its header above and its content below, or a notice when there is
 * no run log. The header is given all the sent props and the page's own class names through
 * ofPage, while the preview container is given the run log and calls Message to draw the content.
 */
import { Image } from "korvessa-ui/components/image/image";
import { CampaignHeaderView } from "korvessa-ui/components/communication/campaign-header";
import type { SentCampaign } from "korvessa-ui/components/communication/campaign-composer";
import { RenderHtml } from "korvessa-ui/components/shared/render-html";
import { NotThere } from "korvessa-ui/components/widgets/not-there";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import { styleNameDefault } from "korvessa-ui/composers/style-names/style-name-default";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { CampaignPreviewWithSentContent } from "korvessa-ui/containers/shared/communication/campaign-preview-with-sent-content";
import type { SentPreviewProps } from "korvessa-ui/containers/shared/communication/campaign-preview-with-sent-content";
import { proxyExternalImage } from "korvessa-utilities/lib/communications";
import { clsx } from "korvessa-vendor/clsx";
import { createElement } from "korvessa-vendor/react";

/**
 * Passed to the preview container as its CustomPreview, so it draws whatever campaignContent the
 * container supplies. The picture is optional and comes first; the HTML goes through
 * proxyExternalImage before it is rendered.
 */
const Message = ({ campaignContent: { imageUrl, content } }: SentPreviewProps) => (
  <>
    {imageUrl && <Image className="campaign-message_image" src={imageUrl} alt="Notification Image" />}
    <RenderHtml keepsLayout className="campaign-message" html={proxyExternalImage(content)} />
  </>
);

/** The widget's own sheet has nothing but its frame. */
const ofPage: StyleName = (part, ...classNames) => ({
  className: clsx(part && `campaign-page_${part}`, classNames),
});

/** A message of the organisers, as the reader has received it. */
export const CampaignDetailsWidget = styleNames()(({
  styleName,
  tagName = "section",
  style,
  ...sent
}: WidgetViewProps<"CampaignDetails"> & SentCampaign) => {
  // Read from sent rather than taken out of it, because the header needs it among the spread props
  // too. Its id also serves as the preview's key: when another message is opened, React mounts a
  // fresh preview, and no state of the former one is carried over.
  const { campaignRunLog } = sent;
  return createElement(
    tagName,
    { ...styleName("section"), style },
    campaignRunLog ? (
      <article className="campaign-page">
        <CampaignHeaderView {...sent} styleName={ofPage} />
        <CampaignPreviewWithSentContent
          key={campaignRunLog._id}
          campaignRunLog={campaignRunLog}
          CustomPreview={Message}
        />
      </article>
    ) : (
      <div className="campaign-page">
        <NotThere subject="message" styleName={styleNameDefault} />
      </div>
    ),
  );
});

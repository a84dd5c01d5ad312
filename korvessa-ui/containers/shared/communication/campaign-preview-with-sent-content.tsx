/*
 * Draws a campaign from the log of what was sent. A log that the caller holds goes straight to
 * `Sent`; with an id alone `SentById` looks the log up and then draws through the same `Sent`.
 */
import { campaignRunLogsByCurrentPersonAndIdData } from "korvessa-ui/containers/helpers/communication/campaign-run-logs/by-current-person-and-id-data";
import { CampaignPreview } from "korvessa-ui/containers/shared/communication/campaign-preview";
import type { CampaignPreviewProps } from "korvessa-ui/containers/shared/communication/campaign-preview";
import { getCampaignContent } from "korvessa-utilities/constants/communication/modality";
import type { CampaignContent } from "korvessa-utilities/constants/communication/modality";
import { proxyExternalImage } from "korvessa-utilities/lib/communications";
import type { ComponentType } from "korvessa-vendor/react";

/** What a preview of one's own is given. */
export type SentPreviewProps = CampaignPreviewProps &
  Readonly<{ campaignContent: CampaignContent; campaignRunLogId?: string | undefined }>;

type Props = Readonly<{
  /**
   * If this is given no lookup is made, even with an id beside it.
   */
  campaignRunLog?: Parameters<typeof getCampaignContent>[0]["campaignRunLog"] | undefined;
  /** Finds what was sent where the caller does not have it. */
  campaignRunLogId?: string | undefined;
  modality?: string | undefined;
  /**
   * Receives `longFormContent` with its images passed through `proxyExternalImage`, while the same
   * text inside `campaignContent` is left as it was.
   */
  CustomPreview?: ComponentType<SentPreviewProps> | undefined;
}>;

function Sent({ campaignRunLog, campaignRunLogId, modality, CustomPreview = CampaignPreview }: Props) {
  // Also covers a lookup that has brought no log, and a caller who gives neither log nor id.
  if (!campaignRunLog) return null;
  const campaignContent = getCampaignContent({ campaignRunLog });
  const { longFormSubject, longFormContent, shortFormSubject, shortFormContent } = campaignContent;
  return (
    <CustomPreview
      {...{
        campaignContent,
        campaignRunLogId,
        modality,
        longFormSubject,
        shortFormSubject,
        shortFormContent,
      }}
      longFormContent={proxyExternalImage(longFormContent)}
    />
  );
}

/**
 * Made once, outside the render: a new component at each draw would be mounted afresh and begin
 * its lookup again.
 */
const SentById = campaignRunLogsByCurrentPersonAndIdData()(Sent);

/** A campaign as the reader has received it. */
export const CampaignPreviewWithSentContent = (props: Props) =>
  !props.campaignRunLog && props.campaignRunLogId ? <SentById {...props} /> : <Sent {...props} />;

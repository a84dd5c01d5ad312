/*
 * Shows the reader's campaigns of one modality, up to a limit. Both come from the widget's
 * settings or else from the schema's defaults, and the run logs are fetched by them.
 */
import {
  DEFAULT_CAMPAIGN_GALLERY_LIMIT,
  DEFAULT_CAMPAIGN_GALLERY_MODALITY,
} from "korvessa-schema/models/widget-configs/campaigns-gallery";
import { CampaignsGalleryWidget } from "korvessa-ui/components/widgets/campaigns-gallery";
import { campaignRunLogsByCurrentPersonAndModalityData } from "korvessa-ui/containers/helpers/communication/campaign-run-logs/by-current-person-and-modality";
import { communityData } from "korvessa-ui/containers/widgets/helpers/community-data";
import type { WidgetConfigOf } from "korvessa-ui/components/widgets/widget-frame";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { adds, compose } from "korvessa-ui/util/compose/composer";

type Needed = Readonly<{ widgetConfig: WidgetConfigOf<"CampaignsGallery"> }>;

/**
 * Has to stand before the run logs are fetched. Only a missing setting is replaced: a limit of 0
 * would stay 0.
 */
const withChoice = adds("withChoice", ({ widgetConfig }: Needed) => ({
  modality: widgetConfig.modality ?? DEFAULT_CAMPAIGN_GALLERY_MODALITY,
  limit: widgetConfig.limit ?? DEFAULT_CAMPAIGN_GALLERY_LIMIT,
}));

/** The latest campaigns of one kind that have reached the reader. */
export default compose(
  widget("CampaignsGallery"),
  communityData(),
  withChoice,
  campaignRunLogsByCurrentPersonAndModalityData(),
)(CampaignsGalleryWidget);

import type { Collections } from "korvessa-platform/collection/registry";
import {
  DEFAULT_CAMPAIGN_GALLERY_LIMIT,
  DEFAULT_CAMPAIGN_GALLERY_MODALITY,
} from "korvessa-schema/models/widget-configs/campaigns-gallery";
import { CampaignsGalleryWidget } from "korvessa-ui/components/widgets/campaigns-gallery";
import { campaignRunLogsByCurrentPersonAndModalityData } from "korvessa-ui/containers/helpers/communication/campaign-run-logs/by-current-person-and-modality";
import { communityData } from "korvessa-ui/containers/widgets/helpers/community-data";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { adds, compose } from "korvessa-ui/util/compose/composer";
import { memberOf } from "korvessa-utilities/common/operation";
import { MODALITY_VALUES } from "korvessa-utilities/constants/communication/modality";

type Needed = Readonly<{ widgetConfig: Collections["widgetConfigs"]["record"] }>;

const withChoice = adds("withChoice", ({ widgetConfig }: Needed) => {
  const [chosen, limit] = [memberOf(widgetConfig, "modality"), memberOf(widgetConfig, "limit")];
  return {
    modality: MODALITY_VALUES.find((modality) => modality === chosen) ?? DEFAULT_CAMPAIGN_GALLERY_MODALITY,
    limit: typeof limit === "number" ? limit : DEFAULT_CAMPAIGN_GALLERY_LIMIT,
  };
});

/** The latest campaigns of one kind that have reached the reader. */
export default compose(
  widget("CampaignsGallery"),
  communityData(),
  withChoice,
  campaignRunLogsByCurrentPersonAndModalityData(),
)(CampaignsGalleryWidget);

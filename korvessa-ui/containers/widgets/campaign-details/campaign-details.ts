import { campaignComposer } from "korvessa-ui/components/communication/campaign-composer";
import { CampaignDetailsWidget } from "korvessa-ui/components/widgets/campaign-details";
import { widget } from "korvessa-ui/containers/widgets/widget";
import { compose } from "korvessa-ui/util/compose/composer";

/** The message that the page's address names. */
export default compose(widget("CampaignDetails"), campaignComposer)(CampaignDetailsWidget);

export { CampaignDetailsWidget } from "korvessa-ui/components/widgets/campaign-details/campaign-details";

export { CampaignsGalleryWidget } from "korvessa-ui/components/widgets/campaigns-gallery/campaigns-gallery";

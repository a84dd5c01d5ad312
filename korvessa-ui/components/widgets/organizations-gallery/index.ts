export { OrganizationsGalleryWidget } from "korvessa-ui/components/widgets/organizations-gallery/organizations-gallery";

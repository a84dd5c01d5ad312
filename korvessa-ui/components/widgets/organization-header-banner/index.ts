export { default as OrganizationHeaderBannerWidget } from "korvessa-ui/components/widgets/organization-header-banner/organization-header-banner";

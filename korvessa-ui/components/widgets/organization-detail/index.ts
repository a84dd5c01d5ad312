export { default as OrganizationDetailWidget } from "korvessa-ui/components/widgets/organization-detail/organization-detail";

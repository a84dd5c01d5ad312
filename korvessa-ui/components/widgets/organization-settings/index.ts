export { default as OrganizationSettingsWidget } from "korvessa-ui/components/widgets/organization-settings/organization-settings";

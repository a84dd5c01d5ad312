export { AdvancedSelect as default } from "korvessa-ui/components/forms/fields/advanced-select/advanced-select";

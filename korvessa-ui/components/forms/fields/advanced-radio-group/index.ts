export { default } from "korvessa-ui/components/forms/fields/advanced-radio-group/advanced-radio-group";

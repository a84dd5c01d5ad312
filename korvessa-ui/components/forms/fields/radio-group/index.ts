export { default } from "korvessa-ui/components/forms/fields/radio-group/radio-group";

export { default } from "korvessa-ui/components/forms/fields/custom-select/custom-select";

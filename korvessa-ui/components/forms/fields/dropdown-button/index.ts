export { default } from "korvessa-ui/components/forms/fields/dropdown-button/dropdown-button";

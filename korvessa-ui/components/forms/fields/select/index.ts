export { default } from "korvessa-ui/components/forms/fields/select/select";

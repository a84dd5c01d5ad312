export { default } from "korvessa-ui/components/forms/fields/icon-picker/icon-picker";

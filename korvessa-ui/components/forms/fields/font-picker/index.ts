export { default } from "korvessa-ui/components/forms/fields/font-picker/font-picker";

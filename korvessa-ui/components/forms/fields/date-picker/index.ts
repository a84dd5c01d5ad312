export { default } from "korvessa-ui/components/forms/fields/date-picker/date-picker";

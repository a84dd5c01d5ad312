export { default } from "korvessa-ui/components/forms/fields/time-picker/time-picker";

export { ColorPicker as default } from "korvessa-ui/components/forms/fields/color-picker/color-picker";

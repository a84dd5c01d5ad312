export {
  AdvancedColorPicker,
  default,
} from "korvessa-ui/components/forms/fields/advanced-color-picker/advanced-color-picker";

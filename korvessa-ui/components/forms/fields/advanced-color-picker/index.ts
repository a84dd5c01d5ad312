export {
  AdvancedColorPicker,
  AdvancedColorPicker as default,
} from "korvessa-ui/components/forms/fields/advanced-color-picker/advanced-color-picker";

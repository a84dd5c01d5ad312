export {
  AdvancedResponsePicker,
  AdvancedResponsePicker as default,
} from "korvessa-ui/components/shared/advanced-response-picker/advanced-response-picker";
export type { PickerOption } from "korvessa-ui/components/shared/advanced-response-picker/options";

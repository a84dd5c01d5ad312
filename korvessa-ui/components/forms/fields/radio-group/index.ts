export { RadioGroup as default } from "korvessa-ui/components/forms/fields/radio-group/radio-group";

export { Radio as default } from "korvessa-ui/components/forms/fields/radio/radio";

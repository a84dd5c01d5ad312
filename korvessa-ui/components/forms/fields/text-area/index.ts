export { TextArea as default } from "korvessa-ui/components/forms/fields/text-area/text-area";

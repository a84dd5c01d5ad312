/** The field is the input as it is. */
export { TextArea, TextArea as default } from "korvessa-ui/components/forms/inputs/text-area";

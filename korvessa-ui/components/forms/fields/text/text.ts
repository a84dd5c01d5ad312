/** The field is the input as it is. */
export { Text, Text as default } from "korvessa-ui/components/forms/inputs/text";

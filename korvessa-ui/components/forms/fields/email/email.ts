/** The field is the input as it is. */
export { Email, Email as default } from "korvessa-ui/components/forms/inputs/email";

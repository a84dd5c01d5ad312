/** The field is the input as it is. */
export { Password, Password as default } from "korvessa-ui/components/forms/inputs/password";

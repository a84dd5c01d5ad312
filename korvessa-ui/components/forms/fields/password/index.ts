export { default } from "korvessa-ui/components/forms/fields/password/password";

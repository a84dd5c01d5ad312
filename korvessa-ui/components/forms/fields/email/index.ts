export { default } from "korvessa-ui/components/forms/fields/email/email";

export { default } from "korvessa-ui/components/forms/fields/magic-signin-url/magic-signin-url";

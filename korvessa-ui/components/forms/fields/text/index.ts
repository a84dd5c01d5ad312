export { default } from "korvessa-ui/components/forms/fields/text/text";

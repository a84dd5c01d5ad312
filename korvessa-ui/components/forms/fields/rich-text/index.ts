export { default } from "korvessa-ui/components/forms/fields/rich-text/rich-text";

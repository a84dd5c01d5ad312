export { default } from "korvessa-ui/components/forms/fields/code/code";

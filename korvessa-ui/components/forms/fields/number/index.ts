export { default } from "korvessa-ui/components/forms/fields/number/number";

export { default } from "korvessa-ui/components/forms/fields/boolean/boolean";

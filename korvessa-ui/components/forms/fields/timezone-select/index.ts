export { default } from "korvessa-ui/components/forms/fields/timezone-select/timezone-select";

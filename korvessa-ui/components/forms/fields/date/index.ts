export { default } from "korvessa-ui/components/forms/fields/date/date";

/** The field is the input as it is. */
export { Date, Date as default } from "korvessa-ui/components/forms/inputs/date";

export { default } from "korvessa-ui/components/forms/fields/radio/radio";

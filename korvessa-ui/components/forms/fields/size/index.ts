export { default } from "korvessa-ui/components/forms/fields/size/size";

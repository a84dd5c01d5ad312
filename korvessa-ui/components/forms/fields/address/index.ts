export { default } from "korvessa-ui/components/forms/fields/address/address";

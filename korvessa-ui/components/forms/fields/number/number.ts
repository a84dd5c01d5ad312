/** The field is the input as it is. */
export {
  NumberInput as NumberField,
  NumberInput as default,
} from "korvessa-ui/components/forms/inputs/number";

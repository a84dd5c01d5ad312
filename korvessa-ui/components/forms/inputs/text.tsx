/** The input is one for text unless it is told otherwise. */
export { Input as Text, Input as default } from "korvessa-ui/components/forms/inputs/input";

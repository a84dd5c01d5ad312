import { RecipientsPicker as Picker } from "korvessa-ui/components/meetings/private-meetings/recipients-picker";
import { onlyProps } from "korvessa-ui/containers/helpers/kept-props";

/** Chooses who is invited to a private meeting. */
export const RecipientsPicker = onlyProps(
  "error",
  "fields",
  "initialize",
  "onCancel",
  "onDone",
  "styleName",
  "recipientsIds",
)(Picker);

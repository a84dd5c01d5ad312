/*
 * Narrows the role schema to what its form accepts; a label may be named by labelId or described
 * in _label.
 */
import roleSchema from "korvessa-schema/models/meetings/role";

const roleForm = roleSchema.pick(
  "name",
  "labelId",
  "hideOnCards",
  "hideOnDetails",
  "allowAttendeeToBeHidden",
  "enabledForWebinarPanelist",
  "enabledForWebinarHost",
  "_label",
);

export default roleForm;

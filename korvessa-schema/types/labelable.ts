import { Id, schema } from "korvessa-platform/schema/schema";
import { virtual } from "korvessa-schema/utils/custom";

/** A label that a form created or changed; a new one comes with the form's own key instead of an id. */
const labelChange = schema({
  _id: { type: String, optional: true },
  labelSetId: Id,
  label: String,
  color: { type: String, optional: true },
});

const labelable = schema({
  _updatedLabels: { type: Array, optional: true, ...virtual() },
  "_updatedLabels.$": labelChange,
});

export default labelable;

/*
 * Narrows the label schema to the fields that its form accepts; their rules come along from the
 * model.
 */
import labelSchema from "korvessa-schema/models/labels/label";

const labelForm = labelSchema.pick(
  "name",
  "color",
  "labelSetId",
  "collectionName",
  "isExclusiveOnMyAgenda",
  "addToAttributeSuggestedLabels",
  "maxQuantityOfPrivateMeetings",
);

export default labelForm;

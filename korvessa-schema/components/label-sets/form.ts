/*
 * Narrows the stored label set to the two fields that its form accepts.
 */
import labelSetSchema from "korvessa-schema/models/labels/label-set";

const labelSetForm = labelSetSchema.pick("name", "collectionName");

export default labelSetForm;

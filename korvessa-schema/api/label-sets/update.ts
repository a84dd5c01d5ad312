/*
 * Arguments for changing a label set, whose changes must include `collectionName`.
 */
import labelSetForm from "korvessa-schema/components/label-sets/form";
import { methodUpdate } from "korvessa-schema/types/helpers";

const update = methodUpdate(labelSetForm);

export default update;

/*
 * Builds the arguments for a new label; its document cannot set `usedCount`.
 */
import labelForm from "korvessa-schema/components/labels/form";
import { methodCreate } from "korvessa-schema/types/helpers";

const create = methodCreate(labelForm);

export default create;

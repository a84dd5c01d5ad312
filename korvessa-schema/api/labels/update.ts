/*
 * Derives the arguments for changing a label from the form that creation uses.
 */
import labelForm from "korvessa-schema/components/labels/form";
import { methodUpdate } from "korvessa-schema/types/helpers";

const update = methodUpdate(labelForm);

export default update;

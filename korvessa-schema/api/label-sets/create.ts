/*
 * Builds the arguments for creating a label set from its form.
 */
import labelSetForm from "korvessa-schema/components/label-sets/form";
import { methodCreate } from "korvessa-schema/types/helpers";

const create = methodCreate(labelSetForm);

export default create;

/*
 * Builds the arguments for a new meeting role; a name alone suffices.
 */
import roleForm from "korvessa-schema/components/meetings/roles/form";
import { methodCreate } from "korvessa-schema/types/helpers";

const create = methodCreate(roleForm);

export default create;

/*
 * Derives the arguments for changing a meeting role from its creation form.
 */
import roleForm from "korvessa-schema/components/meetings/roles/form";
import { methodUpdate } from "korvessa-schema/types/helpers";

const update = methodUpdate(roleForm);

export default update;

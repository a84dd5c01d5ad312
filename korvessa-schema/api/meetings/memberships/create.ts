/*
 * Builds the arguments for a new meeting membership from the membership form.
 */
import membershipForm from "korvessa-schema/components/meetings/memberships/form";
import { methodCreate } from "korvessa-schema/types/helpers";

const create = methodCreate(membershipForm);

export default create;

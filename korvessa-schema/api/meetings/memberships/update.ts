/*
 * Applies the form of new memberships to changes of existing ones.
 */
import membershipForm from "korvessa-schema/components/meetings/memberships/form";
import { methodUpdate } from "korvessa-schema/types/helpers";

const update = methodUpdate(membershipForm);

export default update;

/*
 * Merges the scoped schema into the upsert arguments that are built from the membership form.
 */
import membershipForm from "korvessa-schema/components/meetings/memberships/form";
import { methodUpsert } from "korvessa-schema/types/helpers";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";

const upsert = methodUpsert(membershipForm).extend(scopedSchema);

export default upsert;

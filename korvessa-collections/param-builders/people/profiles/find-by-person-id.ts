import { idSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Or this person. */
export default <const Optional extends boolean = false>(options?: { optional?: Optional }) =>
  paramBuilder(idSchema("personId", options), ({ personId }) => (personId ? { $or: [{ personId }] } : {}));

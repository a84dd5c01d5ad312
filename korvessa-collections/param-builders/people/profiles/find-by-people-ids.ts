import { idsSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Or one of these people. */
export default <const Optional extends boolean = false>(options?: { optional?: Optional }) =>
  paramBuilder(idsSchema("peopleIds", options), ({ peopleIds }) =>
    peopleIds ? { $or: [{ personId: { $in: peopleIds } }] } : {},
  );

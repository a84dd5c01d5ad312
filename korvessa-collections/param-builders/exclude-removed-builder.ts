import { type ParamBuilder, always } from "korvessa-utilities/lib/query-builder/query-builder";

/** Leaves out what is removed softly, whatever else is asked about `removedAt`. */
const excludeRemovedBuilder: ParamBuilder = () => always({ removedAt: null });

export default excludeRemovedBuilder;

import { type ParamBuilder, always } from "korvessa-utilities/lib/query-builder/query-builder";

/** Leaves canceled meetings out, whatever else is asked about `canceledAt`. */
export const excludeCanceledBuilder: ParamBuilder = () => always({ canceledAt: null });

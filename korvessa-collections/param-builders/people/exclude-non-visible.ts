import { type ParamBuilder, always } from "korvessa-utilities/lib/query-builder/query-builder";

/** Leaves out who is hidden in the whole account, as the platform's own staff is. */
const excludeNonVisible: ParamBuilder = () => always({ "membership.isVisible": { $ne: false } });

export default excludeNonVisible;

import { SORT_ORDER } from "korvessa-utilities/constants/sfs";
import { sortBuilder } from "korvessa-utilities/param-builders/sort-builder";

const oldestFirst = sortBuilder({ defaults: [{ field: "createdAt", order: SORT_ORDER.ASCENDING }] });

/** All in the order of their creation, whatever the terms say. */
export default () => oldestFirst({});

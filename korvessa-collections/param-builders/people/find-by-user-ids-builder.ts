import { holdsOneOf, idsSchema } from "korvessa-utilities/lib/query-builder/ids";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** People of these users; none when the list is empty. */
export const findByUserIdsBuilder = ({ optional = true } = {}) =>
  paramBuilder(idsSchema("userIds", { optional }), holdsOneOf("userIds", "userId"));

import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { filtersCommonSchema } from "korvessa-utilities/common/schema/filters";
import { Flag } from "korvessa-utilities/lib/query-builder/fields";
import { always, paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

const privacySchema = filtersCommonSchema().extend(schema({ isPrivate: Flag, ignoreIsPrivate: Flag }));

/** The ids by which the filters ask for single meetings. */
function askedIds({ searchBy = [] }: DocumentOf<typeof privacySchema>): string[] {
  const ids = searchBy.find(({ field }) => field === "_id")?.value;
  if (typeof ids === "string" && ids) return [ids];
  return Array.isArray(ids) ? ids : [];
}

/** Public meetings unless private ones are asked for. Who asks for a meeting by its id gets it either way. */
export const findByIsPrivateBuilder = paramBuilder(privacySchema, (terms) => {
  const { isPrivate, ignoreIsPrivate } = terms;
  if (ignoreIsPrivate) return {};
  if (isPrivate) return { isPrivate };
  const isPublic = { isPrivate: { $ne: true } };
  const ids = isPrivate === false ? [] : askedIds(terms);
  // Not a word more than these: a filter on `_id` may also say "all but this one".
  return ids.length > 0 ? always({ $or: [isPublic, { _id: { $in: ids } }] }) : isPublic;
});

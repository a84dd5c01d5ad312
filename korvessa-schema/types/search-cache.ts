import { LONG_TEXT_LIMIT } from "korvessa-utilities/constants/meetings";
import { change, Id, type OneField, schema, type Schema } from "korvessa-platform/schema/schema";

type SearchEntry<Optional> = { value: string; tags?: string[] | undefined } & OneField<
  "ref",
  string,
  Optional
> &
  OneField<"_id", string, Optional>;

/** A text under which a document is found, and the related item from which it comes. */
export function searchEntry<const Optional extends boolean = false>(
  optional?: Optional,
): Schema<SearchEntry<Optional>>;
export function searchEntry(optional = false): Schema<object> {
  // No stored text is longer. Whoever searches for a longer one would only have the server look for it.
  const longest = optional ? { max: LONG_TEXT_LIMIT } : {};
  return schema({
    ref: { type: String, regEx: /^\S*$/, max: 30, optional },
    value: { type: String, ...longest },
    tags: { type: Array, optional: true },
    "tags.$": String,
    _id: { ...Id, optional },
  });
}

/** A pending request to build a document's search entries again. */
export const needsToUpdate = schema({
  needsToUpdate: Boolean,
  clearAll: { type: Boolean, optional: true },
  searchCacheEntryId: { type: String, optional: true },
});

const searchCache = schema({
  _searchCache: { type: Array, optional: true },
  "_searchCache.$": searchEntry(),
  needsToUpdateSearchCacheData: { type: needsToUpdate, optional: true, readers: "nobody" },
});

export default searchCache;

/** For records with a community's own attributes: the entries repeat also those that visitors don't see. */
export const attributesSearchCache = change(searchCache, { _searchCache: { readers: "members" } });

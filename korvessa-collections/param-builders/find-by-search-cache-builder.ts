import { schema } from "korvessa-platform/schema/schema";
import { searchEntry } from "korvessa-schema/types/search-cache";
import { SEARCH_CACHE_FIELD } from "korvessa-utilities/constants/attribute-types";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Records that are found by one of these texts among their search entries of the same kind. */
export default paramBuilder(
  schema({
    _searchCache: { type: Array, optional: true, maxCount: 100 },
    "_searchCache.$": searchEntry(true),
  }),
  ({ _searchCache: entries = [] }) => {
    const $or = entries.map(({ value, tags }) => {
      const contains = { $contains: value.trim() };
      return { [SEARCH_CACHE_FIELD]: { $elemMatch: { value: contains, ...(tags && { tags }) } } };
    });
    return $or.length > 0 ? { $or } : {};
  },
);

import { schema } from "korvessa-platform/schema/schema";
import { searchEntry } from "korvessa-schema/types/search-cache";
import { SEARCH_CACHE_FIELD } from "korvessa-utilities/constants/attribute-types";
import { typedWords } from "korvessa-utilities/common/typed-words";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

/** Records that are found by all words of one of these texts among their search entries of the same kind. */
export default paramBuilder(
  schema({
    _searchCache: { type: Array, optional: true, maxCount: 100 },
    "_searchCache.$": searchEntry(true),
  }),
  ({ _searchCache: entries = [] }) => {
    const $or = entries.map(({ value, tags }) => ({
      $and: typedWords(value).map((word) => ({
        [SEARCH_CACHE_FIELD]: { $elemMatch: { value: { $contains: word }, ...(tags && { tags }) } },
      })),
    }));
    return $or.length > 0 ? { $or } : {};
  },
);

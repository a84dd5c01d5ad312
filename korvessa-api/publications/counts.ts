/*
 * Counts the records of a list as its reader may see them, for a publication and for a method of
 * the same name. Both pass their terms to countFor, which builds each query with findReadable, so
 * access rules apply to every number. The terms are split into the range, the search and the rest,
 * and counted with or without each of them. The result carries an id derived from the terms.
 */
import { isFields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import { Made } from "korvessa-api/publications/made";
import { publication } from "korvessa-api/publications/publication";
import { findReadable } from "korvessa-api/utils/access/readable";
import { isPublished } from "korvessa-api/utils/access/rules";
import { requireAdministratorInAdminSite, Viewer } from "korvessa-api/utils/access/viewer";
import { scoped } from "korvessa-api/utils/methods";
import { requireShortTexts, ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { countBefore, isOpen } from "korvessa-collections/collections/meta/place-in-order";
import { countIdOf } from "korvessa-schema/models/meta/count-id";
import { textOf } from "korvessa-utilities/common/operation";
import { INVALID_ERROR } from "korvessa-utilities/constants/errors";
import type { Terms } from "korvessa-utilities/lib/query-builder/query-builder";

const COUNTS = "counts";

type Count = Readonly<Record<"filterCount" | "totalCount" | "beforeCount", number>>;

/** How long a list is for its reader: what they may not read is not counted either. */
function countFor(viewer: Viewer, terms: Terms): Count & Readonly<{ _id: string }> {
  // Limit and skip are taken out because a count is of the whole list and not of one page. The
  // sorting is left out too, and handed back just where the place in the order matters.
  const { collectionName, filterType: _type, sortBy: _sort, limit: _limit, skip: _skip, ...asked } = terms;
  if (!isPublished(collectionName))
    throw new MethodError(INVALID_ERROR, "There is no list of this name", { collectionName });
  // Without a filter type the list is read as a search. Each call builds a new query, so the
  // counts do not affect each other.
  const readable = (wanted: Terms) =>
    findReadable(viewer, collectionName, textOf(terms, "filterType") ?? "search", wanted, {
      isOneList: true,
    });
  const count = (counted: Terms): number => readable(counted).count();
  // A readable list can consist of several parts, whose documents are joined here into one array.
  const find = (wanted: Terms) => readable(wanted).parts.flatMap(({ cursor }) => cursor.documents());

  const { findWithinRange: range, ...list } = asked;
  const { searchBy, ...unfiltered } = list;
  /** How many records lie before the range, and in it. */
  const divide = (whole: Terms): readonly [number, number] => {
    // Without a range nothing lies before it, and the whole list counts as being in it.
    if (range === undefined) return [0, count(whole)];
    const within = { ...whole, findWithinRange: range };
    // The place of a range depends on the order, so the sorting returns for this step.
    const before = countBefore({ ...within, sortBy: terms["sortBy"] }, { find, count });
    // To compare the texts of a long list with the range takes much longer than to find its place.
    if (isOpen(range)) return [before, count(whole) - before];
    return [before, count(within)];
  };
  // Without a range, if 12 of 40 records match the search, beforeCount is 0, filterCount 12 and
  // totalCount 40.
  const [beforeCount, matching] = divide(list);
  // An empty list of searches filters nothing, so it spares the second count.
  const isFiltered = Array.isArray(searchBy) ? searchBy.length > 0 : searchBy !== undefined;
  return {
    _id: countIdOf(terms),
    beforeCount,
    filterCount: beforeCount + matching,
    totalCount: isFiltered ? divide(unfiltered)[1] : matching,
  };
}

publication("meta/counts", ({ viewer, terms }) => new Made(COUNTS, [countFor(viewer, terms)]));

/** The same for lists that need not follow every change. */
export const fetchCounts = new ValidatedMethod<Terms, Readonly<Record<typeof COUNTS, readonly Count[]>>>({
  name: "meta/counts",
  // The shape is checked first, because the check of the texts expects an object with fields.
  validate: (terms) => {
    if (!isFields(terms)) throw new MethodError(INVALID_ERROR, "The terms of a list are expected");
    requireShortTexts(terms);
  },
  isRead: true,
  authorizable: { loggedInOnly: false },
  mixins: [scoped],
  run(terms) {
    const viewer = new Viewer(this, this.userId);
    // Stands before the count, so a reader who is refused causes no query for it.
    requireAdministratorInAdminSite(viewer);
    return { [COUNTS]: [countFor(viewer, terms)] };
  },
});

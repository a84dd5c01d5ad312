import { isFields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import { Made } from "korvessa-api/publications/made";
import { publication } from "korvessa-api/publications/publication";
import { findReadable } from "korvessa-api/utils/access/readable";
import { isPublished } from "korvessa-api/utils/access/rules";
import { requireAdministratorInAdminSite, Viewer } from "korvessa-api/utils/access/viewer";
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { placeInOrder, rangeBefore } from "korvessa-collections/collections/meta/place-in-order";
import { countIdOf } from "korvessa-schema/models/meta/count-id";
import { textOf } from "korvessa-utilities/common/operation";
import { INVALID_ERROR } from "korvessa-utilities/constants/errors";
import type { Terms } from "korvessa-utilities/lib/query-builder/query-builder";

const COUNTS = "counts";

type Count = Readonly<Record<"filterCount" | "totalCount" | "beforeCount", number>>;

/** How long a list is for its reader: what they may not read is not counted either. */
function countFor(viewer: Viewer, terms: Terms): Count & Readonly<{ _id: string }> {
  const { collectionName, filterType: _type, sortBy: _sort, limit: _limit, skip: _skip, ...asked } = terms;
  if (!isPublished(collectionName))
    throw new MethodError(INVALID_ERROR, "There is no list of this name", { collectionName });
  const find = (wanted: Terms) =>
    findReadable(viewer, collectionName, textOf(terms, "filterType") ?? "search", wanted, {
      isOneList: true,
    });
  const count = (counted: Terms): number => find(counted).count();
  const findFirst = (wanted: Terms) => find(wanted).parts.flatMap(({ cursor }) => cursor.documents())[0];

  const { searchBy, findWithinRange: range, ...unfiltered } = asked;
  const matching = count(asked);
  const countBefore = (): number =>
    placeInOrder({ ...asked, sortBy: terms["sortBy"] }, { findFirst, count }) ??
    (Array.isArray(range) ? count({ ...asked, findWithinRange: rangeBefore(range) }) : 0);
  const beforeCount = range === undefined ? 0 : countBefore();
  const isFiltered = searchBy !== undefined;
  return {
    _id: countIdOf(terms),
    beforeCount,
    filterCount: beforeCount + matching,
    totalCount: isFiltered ? count({ ...unfiltered, findWithinRange: range }) : matching,
  };
}

publication("meta/counts", ({ viewer, terms }) => new Made(COUNTS, [countFor(viewer, terms)]));

/** The same for lists that need not follow every change. */
export const fetchCounts = new ValidatedMethod<Terms, Readonly<Record<typeof COUNTS, readonly Count[]>>>({
  name: "meta/counts",
  validate: (terms) => {
    if (!isFields(terms)) throw new MethodError(INVALID_ERROR, "The terms of a list are expected");
  },
  isRead: true,
  authorizable: { loggedInOnly: false },
  mixins: [scoped],
  run(terms) {
    const viewer = new Viewer(this, this.userId);
    requireAdministratorInAdminSite(viewer);
    return { [COUNTS]: [countFor(viewer, terms)] };
  },
});

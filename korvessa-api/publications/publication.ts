import type { Query } from "korvessa-platform/collection/table";
import type { Selector } from "korvessa-platform/documents/types";
import { isFields } from "korvessa-platform/ejson";
import { publish, type PublishedPart } from "korvessa-platform/publications/publish";
import { Made } from "korvessa-api/publications/made";
import { searchResultOf } from "korvessa-api/publications/search-result";
import { requireServed } from "korvessa-api/utils/access/callers";
import { Found, findReadable, selectNamedBy, selectReadable } from "korvessa-api/utils/access/readable";
import { requireAdministratorInAdminSite, Viewer } from "korvessa-api/utils/access/viewer";
import { requireShortTexts } from "korvessa-api/utils/methods/validated-method";
import { enterScope } from "korvessa-api/utils/publications/scope/scope";
import type { CollectionName } from "korvessa-utilities/constants/collections-names";
import type { Terms } from "korvessa-utilities/lib/query-builder/query-builder";

/** What a publication gets to find documents with. */
export type Ask = Readonly<{
  viewer: Viewer;
  /** What the client sent, unchecked. It narrows what they get; who they are stands in `viewer`. */
  terms: Terms;
  /**
   * The answer of a collection's named query, as far as the viewer may read it. The terms are theirs unless others are
   * given. With `among`, only documents that this selector finds too.
   */
  find(collection: CollectionName, filterType: string, terms?: Terms, among?: Selector): Found;
  /** The documents that a selector finds, as far as they may read them. It is never made of unchecked terms. */
  select(collection: CollectionName, selector: Selector, options?: Omit<Query, "selector">): Found;
  /**
   * The documents of a collection that have the same value in a field as what was found, as far as they may read them.
   * For what changes while a crowd watches: the publication does not run again for it. `by` names their field where it
   * has another name.
   */
  selectWith(
    found: readonly Found[],
    field: string,
    collection: CollectionName,
    by?: string,
  ): PublishedPart[];
}>;

type Brought = Found | Made | PublishedPart | undefined | null | false | "";

type Options = Readonly<{
  /** In the admin site everything is for administrators, except what somebody needs who has yet to sign in. */
  isForSigningIn?: boolean;
}>;

/**
 * Offers documents under a name. The scope is checked before, and `find` applies the rules of access and chooses
 * the fields. What the function has read is watched: when it changes, the subscriber gets the difference.
 */
export function publication(
  name: string,
  bring: (ask: Ask) => Brought | readonly (Brought | readonly PublishedPart[])[],
  { isForSigningIn = false }: Options = {},
): void {
  publish(name, function (given) {
    requireServed(this);
    const terms: Terms = isFields(given) ? given : {};
    requireShortTexts(terms);
    const scope = enterScope(this, terms);
    const viewer = new Viewer(scope, this.userId);
    if (!isForSigningIn) requireAdministratorInAdminSite(viewer);
    const brought = bring({
      viewer,
      terms,
      find: (collection, filterType, asked = terms, among) =>
        findReadable(viewer, collection, filterType, asked, { among }),
      select: (collection, selector, options) => selectReadable(viewer, collection, { ...options, selector }),
      selectWith: (found, field, collection, by) => selectNamedBy(found, field, viewer, collection, by),
    });
    const published = [brought].flat(2).flatMap((part) => {
      if (!part) return [];
      if (part instanceof Found) return part.published();
      if (!(part instanceof Made)) return part;
      for (const { _id, ...fields } of part.documents) this.added(part.collectionName, _id, fields);
      return [];
    });
    return [...published, ...searchResultOf(terms, published)];
  });
}

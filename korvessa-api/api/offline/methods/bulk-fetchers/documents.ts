import type { Document, Selector } from "korvessa-platform/documents/types";
import { enableByOfflineFeature } from "korvessa-api/api/offline/methods/bulk-fetchers/mixins/enable-by-offline";
import { releasedSince } from "korvessa-api/utils/access/kept-files";
import { selectReadable } from "korvessa-api/utils/access/readable";
import { Viewer } from "korvessa-api/utils/access/viewer";
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { type DocumentOf, Id, Integer, schema } from "korvessa-platform/schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { OFFLINE_COLLECTIONS } from "korvessa-utilities/constants/offline";
import { FETCH_METHOD } from "korvessa-utilities/lib/offline/database/fetch-sync-manager";

/** So many documents are sent at once: nobody waits longer for them than for a usual list. */
const AT_ONCE = 500;

/** A larger collection is sent in slices, by the first character of its documents' ids. */
const FIRST_CHARACTERS = "23456789ABCDEFGHJKLMNPQRSTWXYZabcdefghijkmnopqrstuvwxyz".split("");

/** The first slice begins, and the last one ends, with ids of any kind. */
function idsOf(slice: number): Selector {
  const [$gte, $lt] = [slice === 0 ? undefined : FIRST_CHARACTERS[slice], FIRST_CHARACTERS[slice + 1]];
  return { _id: { ...($gte && { $gte }), ...($lt && { $lt }) } };
}

const argument = schema({
  collectionName: { type: String, allowedValues: OFFLINE_COLLECTIONS },
  since: { type: Date, optional: true },
  slice: { type: Integer, optional: true, min: 0, max: FIRST_CHARACTERS.length - 1 },
  communityId: { ...Id, optional: true },
  accountId: { ...Id, optional: true },
  siteId: { ...Id, optional: true },
});

type Answer = Readonly<{
  documents: readonly Document[];
  readAt: Date;
  /** The slice to ask for next; absent when everything has been sent. */
  next?: number | undefined;
}>;

/** What the caller may read of a collection, for a device that keeps it; with a time only what has changed since. */
const fetchOfflineDocuments = new ValidatedMethod<DocumentOf<typeof argument>, Answer | undefined>({
  name: FETCH_METHOD,
  schema: argument,
  isRead: true,
  authorizable: { loggedInOnly: false },
  mixins: [enableByOfflineFeature, scoped],
  run({ collectionName, since, slice }) {
    if (this.isSimulation) return undefined;
    const readAt = new Date();
    const news = (from: Date): readonly Selector[] => [
      { updatedAt: { $gte: from } },
      { updatedAt: null },
      ...(collectionName === COLLECTIONS_NAMES.FILES ? [releasedSince(this.communityId, from)] : []),
    ];
    const changed = since ? { $or: news(since) } : {};
    const selector = slice === undefined ? changed : { ...changed, ...idsOf(slice) };
    const found = selectReadable(new Viewer(this, this.userId), collectionName, { selector });
    if (slice === undefined && found.count() > AT_ONCE) return { documents: [], readAt, next: 0 };
    // The same document may be there as one that is open to all and as the caller's own, with more fields.
    const byId = new Map<string, Document>();
    for (const { cursor } of found.parts)
      for (const document of cursor.documents())
        byId.set(document._id, { ...byId.get(document._id), ...document });
    const isLast = slice === undefined || slice === FIRST_CHARACTERS.length - 1;
    return { documents: [...byId.values()], readAt, next: isLast ? undefined : slice + 1 };
  },
});

export default fetchOfflineDocuments;

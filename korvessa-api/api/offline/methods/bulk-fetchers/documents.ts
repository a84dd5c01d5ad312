import type { Document } from "korvessa-platform/documents/types";
import { enableByOfflineFeature } from "korvessa-api/api/offline/methods/bulk-fetchers/mixins/enable-by-offline";
import { selectReadable } from "korvessa-api/utils/access/readable";
import { Viewer } from "korvessa-api/utils/access/viewer";
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { type DocumentOf, Id, schema } from "korvessa-schema/schema";
import { OFFLINE_COLLECTIONS } from "korvessa-utilities/constants/offline";
import { FETCH_METHOD } from "korvessa-utilities/lib/offline/database/fetch-sync-manager";

/** So many documents are read and sent at once: others wait no longer for it than for a usual page. */
const PAGE = 500;

const argument = schema({
  collectionName: { type: String, allowedValues: OFFLINE_COLLECTIONS },
  since: { type: Date, optional: true },
  after: { ...Id, optional: true },
  communityId: { ...Id, optional: true },
  accountId: { ...Id, optional: true },
  siteId: { ...Id, optional: true },
});

type Page = Readonly<{ documents: readonly Document[]; readAt: Date; next?: string | undefined }>;

/**
 * What the caller may read of a collection, for a device that keeps it: in the order of the ids, and with a time only
 * what has changed since.
 */
export const fetchOfflineDocuments = new ValidatedMethod<DocumentOf<typeof argument>, Page | undefined>({
  name: FETCH_METHOD,
  schema: argument,
  isRead: true,
  authorizable: { loggedInOnly: false },
  mixins: [enableByOfflineFeature, scoped],
  run({ collectionName, since, after }) {
    if (this.isSimulation) return undefined;
    const readAt = new Date();
    const viewer = new Viewer(this, this.userId);
    const selector = {
      ...(after && { _id: { $gt: after } }),
      ...(since && { $or: [{ updatedAt: { $gte: since } }, { updatedAt: null }] }),
    };
    const { parts } = selectReadable(viewer, collectionName, { selector, sort: { _id: 1 }, limit: PAGE });
    const found = parts.map(({ cursor }) => cursor.documents());
    // A part that is full may go on before the others end: the page ends with the first of these.
    const ends = found.flatMap((documents) =>
      documents.length === PAGE ? (documents.at(-1)?._id ?? []) : [],
    );
    const next = ends.toSorted()[0];
    const byId = new Map<string, Document>();
    for (const document of found.flat())
      if (next === undefined || document._id <= next)
        byId.set(document._id, { ...byId.get(document._id), ...document });
    return { documents: [...byId.values()], readAt, next };
  },
});

export default fetchOfflineDocuments;

import type { Document } from "korvessa-platform/documents/types";
import { selectReadable } from "korvessa-api/utils/access/readable";
import { requireAdministratorInAdminSite, Viewer } from "korvessa-api/utils/access/viewer";
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { type DocumentOf, Id, Integer, schema } from "korvessa-platform/schema/schema";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { NOTIFICATIONS } = COLLECTIONS_NAMES;

/** More are never shown at once. */
const MOST = 100;

const argument = schema({
  limit: { type: Integer, optional: true, min: 1 },
  ids: { type: Array, optional: true },
  "ids.$": Id,
  communityId: { ...Id, optional: true },
  accountId: { ...Id, optional: true },
  siteId: { ...Id, optional: true },
});

/** The caller's latest notifications, or those of the ids; what pops up on their screen is fetched when it is time. */
export const fetchNotifications = new ValidatedMethod<
  DocumentOf<typeof argument>,
  Readonly<Record<typeof NOTIFICATIONS, readonly Document[]>> | undefined
>({
  name: "notifications/notifications#fetch",
  schema: argument,
  isRead: true,
  authorizable: { loggedInOnly: true },
  mixins: [scoped],
  run({ ids, limit = MOST }) {
    if (this.isSimulation) return undefined;
    const viewer = new Viewer(this, this.userId);
    requireAdministratorInAdminSite(viewer);
    const { parts } = selectReadable(viewer, NOTIFICATIONS, {
      selector: ids ? { _id: { $in: ids } } : {},
      sort: { createdAt: -1 },
      limit: Math.min(limit, MOST),
    });
    return { [NOTIFICATIONS]: parts.flatMap(({ cursor }) => cursor.documents()) };
  },
});

/*
 * Answers a method call with the caller's notifications, newest first, as a record keyed by the
 * collection's name. The arguments choose between two uses: without ids it lists the latest, with
 * ids it returns those that are readable and still timely. What may be read is decided by
 * selectReadable for the viewer, so ids only narrow the choice.
 */
import type { Document } from "korvessa-platform/documents/types";
import { selectReadable } from "korvessa-api/utils/access/readable";
import { requireAdministratorInAdminSite, Viewer } from "korvessa-api/utils/access/viewer";
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { type DocumentOf, Id, Integer, schema } from "korvessa-platform/schema/schema";
import { isStillReminded } from "korvessa-collections/collections/meetings/reminders";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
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

/** Whether a notification may still pop up. Reminders that were put off are not what they were when their session changes. */
function isTimely({ reminderData, recipientPersonId }: Document): boolean {
  const meetingId = textOf(reminderData, "meetingId");
  // Only reminders that name a meeting and have a recipient can go out of date; everything else
  // stays timely.
  if (!meetingId || typeof recipientPersonId !== "string") return true;
  const startsAt = memberOf(reminderData, "startsAt");
  // A start that is not a Date is passed on as undefined.
  const putOff = { meetingId, startsAt: startsAt instanceof Date ? startsAt : undefined };
  return isStillReminded(putOff, recipientPersonId);
}

/** The caller's latest notifications, or those of the ids that may pop up on their screen now. */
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
    // At most 100 are read: a limit of 250 becomes 100, one of 20 stays 20.
    const found = parts.flatMap(({ cursor }) => cursor.documents());
    // The filter runs after the limit, so fewer may come back than were asked for. The plain list
    // keeps outdated reminders.
    return { [NOTIFICATIONS]: ids ? found.filter(isTimely) : found };
  },
});

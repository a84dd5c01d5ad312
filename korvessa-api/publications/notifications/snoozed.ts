import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import { Channel } from "korvessa-platform/publications/channel";
import type { Viewer } from "korvessa-api/utils/access/viewer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { pick } from "korvessa-vendor/lodash";

const FIELDS = { snoozedUntil: 1 } as const;

/** So long after its time a notification still shows to whom the connection was lost, in milliseconds. */
const LATE = 60_000;

/**
 * Tells a person which of their notifications sleep, and until when: first those that do, then each that falls asleep
 * ("i") or does no longer ("r"). One that falls asleep again has been awake between.
 */
export class SnoozedNotifications extends Channel {
  constructor(readonly viewer: Viewer) {
    super("notifications::snoozed");
  }

  override listen(listener: (event: unknown) => void): () => void {
    const { personId: recipientPersonId, communityId } = this.viewer;
    if (!recipientPersonId) return () => {};
    const snoozedUntil = { $gt: new Date(Date.now() - LATE) };
    const sleeping = { recipientPersonId, communityId, removedAt: null, snoozedUntil };
    const fallAsleep = (notification: Document): void =>
      listener({ e: "i", doc: pick(notification, ["_id", "snoozedUntil"]) });
    const wake = ({ _id }: Pick<Document, "_id">): void => listener({ e: "r", doc: { _id } });
    return getCollection(COLLECTIONS_NAMES.NOTIFICATIONS)
      .find(sleeping, { fields: FIELDS })
      .observe({
        added: fallAsleep,
        changed(notification) {
          wake(notification);
          fallAsleep(notification);
        },
        removed: wake,
      });
  }
}

import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import { Channel } from "korvessa-platform/publications/channel";
import type { Viewer } from "korvessa-api/utils/access/viewer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const FIELDS = { snoozedUntil: 1 } as const;

/**
 * Tells a person which of their notifications sleep, and until when: first those that do, then each that falls asleep
 * ("i") or does no longer ("r").
 */
export class SnoozedNotifications extends Channel {
  constructor(readonly viewer: Viewer) {
    super("notifications::snoozed");
  }

  override listen(listener: (event: unknown) => void): () => void {
    const { personId: recipientPersonId, communityId } = this.viewer;
    if (!recipientPersonId) return () => {};
    const sleeping = { recipientPersonId, communityId, removedAt: null, snoozedUntil: { $ne: null } };
    const tell = ({ _id, snoozedUntil }: Document): void => listener({ e: "i", doc: { _id, snoozedUntil } });
    return getCollection(COLLECTIONS_NAMES.NOTIFICATIONS)
      .find(sleeping, { fields: FIELDS })
      .observe({
        added: tell,
        changed: tell,
        removed: ({ _id }) => listener({ e: "r", doc: { _id } }),
      });
  }
}

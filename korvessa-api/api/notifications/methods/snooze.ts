/*
 * Puts a time on a notification, SNOOZE_MINUTES from now, and answers true; a reminder that would
 * come too late is left as it is and answered with false.
 */
import { scoped } from "korvessa-api/utils/methods";
import { forDocumentOwner } from "korvessa-api/utils/methods/authorizable";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { participant } from "korvessa-api/utils/methods/participant";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { isStillReminded } from "korvessa-collections/collections/meetings/reminders";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { identifiable } from "korvessa-schema/types/helpers";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SNOOZE_MINUTES } from "korvessa-utilities/constants/notifications";

const { NOTIFICATIONS } = COLLECTIONS_NAMES;

const argumentSchema = identifiable("_id").extend(scopedSchema);

/**
 * Shows one of the caller's notifications once more, a little later. Answers false for a reminder that is of no use then, as
 * when its meeting was canceled, or begins before.
 */
const snooze = new ValidatedMethod<DocumentOf<typeof argumentSchema>, boolean>({
  name: "notifications/notifications#snooze",
  schema: argumentSchema,
  authorizable: forDocumentOwner(NOTIFICATIONS),
  mixins: [scoped],
  run({ _id }) {
    const { communityId, personId } = participant(this);
    // When nothing is found, reminderData is undefined, and the check below is passed over as for
    // a notification that is no reminder.
    const { reminderData } = collectionHere(NOTIFICATIONS).findOne(_id) ?? {};
    const snoozedUntil = new Date(Date.now() + SNOOZE_MINUTES * 60_000);
    // Judged by the time at which the notification would come back, not by now: a session that
    // begins a minute before that gives false, one that begins a minute after it can give true.
    // The simulation leaves the check out.
    if (!this.isSimulation && reminderData && !isStillReminded(reminderData, personId, snoozedUntil))
      return false;
    collectionHere(NOTIFICATIONS).update({ _id, communityId }, { $set: { snoozedUntil } });
    return true;
  },
});

export default snooze;

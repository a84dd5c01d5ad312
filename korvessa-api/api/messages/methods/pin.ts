/*
 * Pinning is a toggle: the method checks one permission, reads whether the message is pinned and
 * writes the opposite. The check comes before the read, so a caller without the right learns
 * nothing about the message.
 */
import { scoped } from "korvessa-api/utils/methods";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { permissions } from "korvessa-api/utils/methods/permissions";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";

const argumentSchema = schema({ messageId: Id }).extend(scopedSchema);

/** Keeps a message at the top of its conversation, or no longer. */
const pin = new ValidatedMethod<DocumentOf<typeof argumentSchema>, void>({
  name: "messages/message#pin",
  schema: argumentSchema,
  authorizable: { loggedInOnly: true },
  isToggle: true,
  mixins: [scoped],
  run({ messageId }) {
    const { communityId, userId, isSimulation } = this;
    // One right covers both pinning and unpinning, and it is the right to destroy under the pin
    // target.
    const check = {
      communityId,
      source: userId,
      action: CRUD.DESTROY,
      target: TARGET_ROLES.MEETINGS_PRIVATE_PIN,
      options: { group: GROUPS.MESSAGES },
    };
    // A simulation that finds no right ends quietly and leaves the error to the server.
    if (isSimulation && !permissions().can(check)) return;
    permissions().canOrThrow(check);
    const messages = collectionHere(COLLECTIONS_NAMES.MESSAGES);
    const own = { _id: messageId, communityId };
    const isPinned = messages.findOne(own, { fields: { isPinned: 1 } })?.isPinned;
    // The field is removed and not set to false, so an unpinned message looks like one that was
    // never pinned.
    messages.update(own, isPinned ? { $unset: { isPinned: "" } } : { $set: { isPinned: true } });
  },
});

export default pin;

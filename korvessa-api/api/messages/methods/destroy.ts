/*
 * A message is removed through the collection's own secured removal, which gets the caller's
 * profile for the event together with the owner condition. The method itself only gathers these
 * and stops early in a browser that lacks the profile.
 */
import { scoped } from "korvessa-api/utils/methods";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { participant } from "korvessa-api/utils/methods/participant";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { GROUPS, WHEN } from "korvessa-utilities/constants/permissions";

const argumentSchema = schema({ messageId: Id }).extend(scopedSchema);

/** Removes a message, when the community's rules let the caller: usually their own. */
const destroy = new ValidatedMethod<DocumentOf<typeof argumentSchema>, void>({
  name: "messages/message#destroy",
  schema: argumentSchema,
  authorizable: { loggedInOnly: true },
  mixins: [scoped],
  run({ messageId }) {
    const { communityId, personId } = participant(this);
    // An unknown person gives undefined here. Outside a simulation that is handed on as it is, and
    // the removal has to decide on it.
    const profile = collectionHere(COLLECTIONS_NAMES.PEOPLE).findOne(personId)?.profileFor(communityId);
    // Without their profile a browser cannot tell what the caller may do.
    if (this.isSimulation && !profile) return;
    // The event is part of the selector too, so an id from another event does not match.
    collectionHere(COLLECTIONS_NAMES.MESSAGES).securelyRemoveBy(
      "id",
      communityId,
      profile,
      { id: messageId, communityId },
      { when: WHEN.OWNER, group: GROUPS.MESSAGES },
    );
  },
});

export default destroy;

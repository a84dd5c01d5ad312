/*
 * Stores on the caller's own profile whether they take calls at the moment. The value is written
 * as it was sent, not flipped, so sending the same one twice changes nothing more. The run finds
 * the profile by caller and community, asks it for permission, and then updates it by its _id.
 */
import { scoped } from "korvessa-api/utils/methods";
import { forMembers } from "korvessa-api/utils/methods/authorizable";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { participant } from "korvessa-api/utils/methods/participant";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { MethodError } from "korvessa-platform/errors";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";

const argumentSchema = schema({ isInBooth: Boolean }).extend(scopedSchema);

/** Whoever answers the calls to a booth says whether they take them now. */
export const toggleIsInBooth = new ValidatedMethod<DocumentOf<typeof argumentSchema>, void>({
  name: "people/profiles#toggleIsInBooth",
  schema: argumentSchema,
  authorizable: forMembers,
  mixins: [scoped],
  run({ isInBooth }) {
    const { communityId, personId } = participant(this);
    const profiles = collectionHere(COLLECTIONS_NAMES.PEOPLE_PROFILES);
    const own = profiles.findOne({ personId, communityId, removedAt: null });
    // Through the optional call a caller without a profile lands in the same branch as one whose
    // profile says no.
    if (!own?.canBeInBoothForTalkNow()) {
      // A simulation stops silently here; the error belongs to the real run.
      if (this.isSimulation) return;
      throw new MethodError(NOT_ALLOWED_ERROR, "Only those who answer calls to a booth can do this.");
    }
    profiles.update(own._id, { $set: { isInBooth } }, { communityId });
  },
});

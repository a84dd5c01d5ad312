/*
 * Records a registration in two places, the caller's profile in this event and their person. The
 * profile is looked up first, and both writes then happen in one atomic step with the same date. A
 * first registration also makes the profile visible.
 */
import { scoped } from "korvessa-api/utils/methods";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { participant } from "korvessa-api/utils/methods/participant";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { findOwnProfile } from "korvessa-api/api/people/methods/own-profile";
import { atomic } from "korvessa-platform/collection/tables";
import { MethodError } from "korvessa-platform/errors";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";

/** Notes that the caller has registered. From the first time on others find them. */
const register = new ValidatedMethod<DocumentOf<typeof scopedSchema>, void>({
  name: "person.register",
  schema: scopedSchema,
  authorizable: { loggedInOnly: true },
  isCleaned: true,
  mixins: [scoped],
  run() {
    const { communityId, personId } = participant(this);
    const profile = findOwnProfile(this);
    if (!profile) throw new MethodError(NOT_FOUND_ERROR, "You have no profile in this event.");
    const now = new Date();
    // Decided before the write, which fills this very field. On a second registration it is false,
    // so a member who has hidden themselves meanwhile is not put back in the lists.
    const isNew = !profile.membership?.firstVisibleAt;
    atomic(() => {
      collectionHere(COLLECTIONS_NAMES.PEOPLE_PROFILES).update(
        { personId, communityId },
        {
          $set: {
            "membership.firstRegisteredAt": now,
            ...(isNew && { "membership.isVisible": true, "membership.firstVisibleAt": now }),
          },
        },
        { skipTimestamps: true },
      );
      // The null in the selector makes this write miss a person who already has a date, so the
      // person keeps the first one while the profile takes the newest.
      collectionHere(COLLECTIONS_NAMES.PEOPLE).update(
        { _id: personId, "membership.firstRegisteredAt": null },
        { $set: { "membership.firstRegisteredAt": now } },
        { noHooks: true },
      );
    });
  },
});

export default register;

/*
 * Fills two dates in the caller's profile, one for iOS and one for Android, and leaves a date
 * alone once it is there. A call that brings nothing new ends without an update.
 */
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { findOwnProfile } from "korvessa-api/api/people/methods/own-profile";
import { getCollection } from "korvessa-platform/collection/registry";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const argumentSchema = schema({ isIOS: Boolean, isAndroid: Boolean }).extend(scopedSchema);

/** Notes when the caller has first signed in on each kind of phone. */
export const trackNativeAppSignIn = new ValidatedMethod<DocumentOf<typeof argumentSchema>, void>({
  name: "person.trackNativeAppSignIn",
  schema: argumentSchema,
  authorizable: { loggedInOnly: true },
  isCleaned: true,
  mixins: [scoped],
  run({ isIOS, isAndroid }) {
    // Without a person, or in a simulation, the call ends quietly instead of with an error.
    const profile = this.isSimulation || !this.personId ? undefined : findOwnProfile(this);
    if (!profile) return;
    const { firstAndroidLoginAt, firstIOSLoginAt } = profile.membership ?? {};
    const now = new Date();
    // With isIOS true, isAndroid false and neither date present, this holds just
    // membership.firstIOSLoginAt; the same call later gives an empty object. The dotted names
    // leave the rest of membership as it is.
    const $set = {
      ...(isAndroid && !firstAndroidLoginAt && { "membership.firstAndroidLoginAt": now }),
      ...(isIOS && !firstIOSLoginAt && { "membership.firstIOSLoginAt": now }),
    };
    if (Object.keys($set).length === 0) return;
    const { communityId } = this;
    getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).update(profile._id, { $set }, { communityId });
  },
});

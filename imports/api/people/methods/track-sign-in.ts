/*
 * Writes the time of the present sign-in to the caller's own profile on the server, and fills in
 * the first one when it is still empty.
 */
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { findOwnProfile } from "imports/api/people/methods/own-profile";
import { getCollection } from "korvessa-platform/collection/registry";
import type { DocumentOf } from "korvessa-schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Notes that the caller has signed in, and when he did so first. */
const trackSignIn = new ValidatedMethod<DocumentOf<typeof scopedSchema>, void>({
  name: "person.firstSignedInAt",
  schema: scopedSchema,
  isCleaned: true,
  mixins: [scoped],
  run() {
    // A simulation and a caller without a person get no profile, and so write nothing.
    const profile = this.isSimulation || !this.personId ? undefined : findOwnProfile(this);
    if (!profile) return;
    const now = new Date();
    // Both fields share one time, so they are equal after the first sign-in; later ones move
    // lastSignedInAt alone.
    const isFirst = !profile.membership?.firstSignedInAt;
    getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).update(
      profile._id,
      {
        $set: {
          "membership.lastSignedInAt": now,
          ...(isFirst && { "membership.firstSignedInAt": now }),
        },
      },
      { noHooks: true, communityId: this.communityId },
    );
  },
});

export default trackSignIn;

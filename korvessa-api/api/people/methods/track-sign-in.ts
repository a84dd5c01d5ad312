/*
 * Writes the date of the sign-in to the caller's profile, and with the first one a second date
 * that later calls leave alone. The update skips the hooks, so after a first sign-in the webhook
 * is scheduled separately, from the stored document.
 */
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { findOwnProfile } from "korvessa-api/api/people/methods/own-profile";
import { HOOK_ACTION_TYPES, scheduleHook } from "korvessa-collections/collections/helpers/webhooks";
import { getCollection } from "korvessa-platform/collection/registry";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The note itself runs no hooks; outside systems that want to know when somebody first came hear of it here. */
function tellOutside(profileId: string): void {
  const { table, _name: collectionName } = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
  // The profile from findOwnProfile may hold little more than its membership, so the whole
  // document is read here. Since the update has already run, it includes the new dates.
  const [document] = table.find({ selector: { _id: profileId }, limit: 1 });
  const [communityId, personId] = [textOf(document, "communityId"), textOf(document, "personId")];
  if (!document || !communityId) return;
  // The modifier names the community and the person, not the dates that were changed.
  const modifier = { $set: { communityId, personId } };
  const hookActionType = HOOK_ACTION_TYPES.AFTER_UPDATE;
  scheduleHook({ communityId, collectionName, hookActionType, selector: profileId, document, modifier });
}

/** Notes that the caller has signed in, and when they did so first. */
const trackSignIn = new ValidatedMethod<DocumentOf<typeof scopedSchema>, void>({
  name: "person.firstSignedInAt",
  schema: scopedSchema,
  authorizable: { loggedInOnly: true },
  isCleaned: true,
  mixins: [scoped],
  run() {
    const profile = this.isSimulation || !this.personId ? undefined : findOwnProfile(this);
    if (!profile) return;
    const now = new Date();
    // Read before the update, because afterwards the date is there in any case.
    const isFirst = !profile.membership?.firstSignedInAt;
    const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
    const $set = {
      "membership.lastSignedInAt": now,
      ...(isFirst && { "membership.firstSignedInAt": now }),
    };
    profiles.update(profile._id, { $set }, { noHooks: true, communityId: this.communityId });
    if (isFirst) tellOutside(profile._id);
  },
});

export default trackSignIn;

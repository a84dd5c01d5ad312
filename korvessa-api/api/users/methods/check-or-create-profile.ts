import createUserCampaign from "korvessa-collections/collections/communication/create-user-campaign";
import { mayAnybodyJoin } from "korvessa-collections/collections/users/sign-up";
import { profileIn } from "korvessa-api/api/users/list-profile";
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { getEmailAddress } from "korvessa-utilities/lib/accounts/users";

/** Lets a user of the account into an event that anybody may join. One with an access code asks for it at sign-up. */
export function join(userId: string, accountId: string, communityId: string): string | false {
  const people = getCollection(COLLECTIONS_NAMES.PEOPLE);
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne({ _id: communityId, accountId });
  const user = getCollection(COLLECTIONS_NAMES.USERS).findOne({ _id: userId, accountId });
  if (!community || !user) return false;
  const known = people.findOne({ userId, accountId });
  const profile = known && profileIn(known, community);
  if (profile) return profile._id;
  if (!mayAnybodyJoin(community)) return false;
  // Who was taken out of their last event is nobody in the account any more.
  const personId = known?._id ?? people.findOrCreate({ userId, accountId, _email: getEmailAddress(user) });
  const profileId = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOrCreate({ personId, communityId });
  const { signUpCampaignTemplateId: campaignTemplateId } = community;
  if (campaignTemplateId) createUserCampaign({ communityId, campaignTemplateId, audienceList: [userId] });
  return profileId;
}

/** Makes sure that the caller has a profile in the community. Answers its id, or false when they cannot have one. */
export const checkOrCreateProfile = new ValidatedMethod<
  DocumentOf<typeof scopedSchema>,
  string | false | null
>({
  name: "users.checkOrCreateProfile",
  schema: scopedSchema,
  authorizable: { loggedInOnly: true },
  isCleaned: true,
  mixins: [scoped],
  run() {
    const { isSimulation, userId, accountId, communityId } = this;
    if (isSimulation) return null;
    if (!userId || !accountId || !communityId) return false;
    return atomic(() => join(userId, accountId, communityId));
  },
});

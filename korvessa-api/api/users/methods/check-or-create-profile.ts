import createUserCampaign from "korvessa-collections/collections/communication/create-user-campaign";
import { scoped } from "korvessa-api/utils/methods";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Lets a user of the account into an event that anybody may join. One with an access code asks for it at sign-up. */
export function join(userId: string, accountId: string, communityId: string): string | false {
  const person = getCollection(COLLECTIONS_NAMES.PEOPLE).findOne({ userId, accountId });
  if (!person) return false;
  const profile = person.profileFor(communityId, { _id: 1 });
  if (profile) return profile._id;
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  if (!community?.isSignUpEnabled || community.signUpAccessCode?.trim()) return false;
  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
  const profileId = profiles.findOrCreate({ personId: person._id, communityId });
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

import type { NewDocument } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { isServer } from "korvessa-platform/environment";
import { MethodError } from "korvessa-platform/errors";
import createUserCampaign from "korvessa-collections/collections/communication/create-user-campaign";
import type Profile from "korvessa-collections/models/people/profile";
import { buildNoopThrow } from "korvessa-utilities/common/noop";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";

const fieldsOf = (value: unknown): Fields => (isFields(value) ? value : {});

const silenced = (channel: unknown): Fields => ({
  ...fieldsOf(channel),
  disableAll: fieldsOf(channel)["disableAll"] ?? true,
});

/** An import or a sign-up that has begun before the event was removed would leave people behind. */
export function requireCommunity(communityId: string): void {
  if (isServer && !getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId))
    throw new MethodError(NOT_FOUND_ERROR, "This event was removed.");
}

/** A new profile as its community wants it, where whoever makes it has not said otherwise. */
export function withDefaults(document: NewDocument): NewDocument {
  const { personId, communityId } = document;
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(
    typeof communityId === "string" ? communityId : null,
  );
  const membership = fieldsOf(document["membership"]);
  const { isAdmin, isVisible = community?.peopleProfileDefaults?.isVisible ?? false } = membership;
  const preferences = fieldsOf(membership["communicationPreferences"]);
  const staff = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS).table;
  // Whoever is staff of a booth already, only the organisers place at another.
  const booth = staff.find({ selector: { personId, communityId } }).at(-1);
  return {
    ...(booth && { staffOrganizationId: booth["organizationId"] }),
    ...document,
    membership: {
      ...membership,
      isVisible,
      ...(membership["isVisible"] === true && { firstVisibleAt: new Date() }),
      // Nobody but its makers hears of an event that is not open yet.
      ...(!isAdmin &&
        !community?.hasLaunched && {
          communicationPreferences: {
            ...preferences,
            email: silenced(preferences["email"]),
            push: silenced(preferences["push"]),
          },
        }),
    },
  };
}

/** What awaits a new member: the sessions that are for everybody, and the message that came with their profile. */
export function welcome(profile: Profile, campaignTemplateId: unknown): void {
  const { communityId } = profile;
  const person = profile.person();
  if (!person) return;
  person.updateFromProfile(profile, buildNoopThrow());
  const sessions = getCollection(COLLECTIONS_NAMES.MEETINGS).find({
    communityId,
    mandatory: true,
    removedAt: null,
  });
  for (const session of sessions.fetch()) session.createMembership(person._id);
  if (typeof campaignTemplateId === "string" && person.userId)
    createUserCampaign({ communityId, campaignTemplateId, audienceList: [person.userId] });
}

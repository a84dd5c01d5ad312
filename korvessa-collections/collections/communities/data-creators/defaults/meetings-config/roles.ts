/*
 * Gives a community the roles that people can have in a meeting: a speaker role tied to the
 * matching people label, and a list of system roles. Existing roles are recognised by their key
 * and left alone, so the creator can run again on a community that has some of them. Making the
 * attendee role also gives it to the memberships that have no role yet.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Creator } from "korvessa-collections/collections/communities/data-creators/creator";
import { logObjectCreation } from "korvessa-utilities/common/logs/object-creation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { DEFAULT_TRADE_SHOW_HOST_ROLE } from "korvessa-utilities/constants/community-feature-hooks";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";

export { DEFAULT_TRADE_SHOW_HOST_ROLE };

const { ATTENDEE, CANCELED, DECLINED, REQUESTOR, SPEAKER, TENTATIVE, UNRESPONDED } = ROLES_KEYS;

/**
 * Roles that are the same for each community; the key, not the name, decides whether a community
 * already has one.
 */
const SYSTEM_ROLES = [
  DEFAULT_TRADE_SHOW_HOST_ROLE,
  { name: "Accepted", key: ATTENDEE, isSystem: true },
  { name: "Requestor", key: REQUESTOR, isSystem: true },
  { name: "Declined", key: DECLINED, isSystem: true },
  { name: "Tentative", key: TENTATIVE, isSystem: true },
  { name: "Unresponded", key: UNRESPONDED, isSystem: true },
  { name: "Canceled", key: CANCELED, isSystem: true },
];

/** The label by which everybody sees who speaks, however it is written. */
const findSpeakerLabelId = (communityId: string): string | null =>
  getCollection(COLLECTIONS_NAMES.LABELS).findOne({
    communityId,
    collectionName: COLLECTIONS_NAMES.PEOPLE_PROFILES,
    name: /^speaker$/i,
  })?._id ?? null;

/** Gives a community the meeting roles that it lacks. */
const createMeetingRoles: Creator = ({ communityId }) => {
  logObjectCreation("Creating defaults meetings roles");
  // Looks among the labels of people, so those have to exist first; PEOPLE_CONFIG stands before
  // MEETINGS_CONFIG for that. Without such a label the speaker role is made with a null labelId.
  const labelId = findSpeakerLabelId(communityId);
  logObjectCreation("meetings default roles", { labelId });
  const community = getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId);
  // The webinar fields are added only when the feature is on; otherwise the spread adds nothing
  // and they are absent, not false.
  const speaker = {
    name: "Speaker",
    key: SPEAKER,
    isSystem: false,
    labelId,
    ...(community?.isSomeFeatureEnabled(COMMUNITY_FEATURES.MEETINGS_ZEMLO) && {
      enabledForWebinarHost: true,
      enabledForWebinarPanelist: true,
    }),
  };
  const roles = getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES);
  for (const role of [speaker, ...SYSTEM_ROLES]) {
    // An existing role keeps its name, label and webinar fields, even if they differ from what
    // would be made now.
    if (roles.findOne({ communityId, key: role.key })) continue;
    const id = roles.insert({ ...role, communityId });
    // Needs the id of the new role, so it happens only on the run that inserts it; a community
    // that already had the role keeps its memberships as they are.
    if (role.key === ATTENDEE) acceptWhoHasNoRole(communityId, id);
  }
};

/**
 * Touches only memberships whose rolesIds are null or empty, so roles already given are kept. The
 * multi option extends the update to all of them, not just the first match.
 */
function acceptWhoHasNoRole(communityId: string, roleId: string): void {
  getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).update(
    { communityId, $or: [{ rolesIds: null }, { rolesIds: { $size: 0 } }] },
    { $set: { rolesIds: [roleId] } },
    { multi: true, communityId },
  );
}

export default createMeetingRoles;

import { leaveToList } from "korvessa-collections/collections/data-import/last-imports";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import type Membership from "korvessa-collections/models/meetings/membership";
import type MeetingRole from "korvessa-collections/models/meetings/role";
import type Profile from "korvessa-collections/models/people/profile";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { difference, intersection, uniq } from "korvessa-vendor/lodash";

type Part = Readonly<Pick<Membership, "communityId" | "personId" | "meetingId">>;

/** What meetings make of a profile concerns their own community alone. */
const HERE_ONLY = { shouldSynchronize: () => false };

const profiles = () => getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);

/** Takes the meeting off the person's agenda. */
export function removeFromMembersIds({ communityId, personId, meetingId }: Part): void {
  profiles().update(
    { personId, communityId, meetingsIds: meetingId },
    { $pull: { meetingsIds: meetingId } },
    { noHooks: true },
  );
}

/** Puts the meeting on the person's agenda, unless they have declined. */
export function updateMembersIds(membership: Membership): void {
  const { communityId, personId, meetingId } = membership;
  const roles = membership.getRoles();
  if (roles.length === 0 || membership.includesDeclinedRole()) {
    removeFromMembersIds(membership);
    return;
  }
  profiles().update(
    { personId, communityId, meetingsIds: { $ne: meetingId } },
    { $addToSet: { meetingsIds: meetingId }, $set: { updatedAt: new Date() } },
    { noHooks: true },
  );
}

/**
 * Gives a speaker the label of their role, and shows them in the lists of people from now on. Whoever is asked to a private
 * meeting may stay hidden: those whom they meet see them all the same.
 */
export function updateProfile(membership: Membership): void {
  const { communityId, personId } = membership;
  const roles = membership.getRoles().filter((role) => !role.isAttendee());
  if (roles.length === 0) return;
  const profile = membership.getProfile();
  if (!profile) return;
  const labelsIds = difference(
    roles.flatMap(({ labelId }) => labelId ?? []),
    profile.labelsIds ?? [],
  );
  const { isVisible, cannotBeHidden } = profile.membership ?? {};
  const isShown = roles.some(({ allowAttendeeToBeHidden }) => !allowAttendeeToBeHidden);
  const isNews = isShown && !(isVisible && cannotBeHidden) && !membership.getMeeting()?.isPrivate;
  if (labelsIds.length === 0 && !isNews) return;
  profiles().update(
    { personId, communityId },
    {
      ...(labelsIds.length > 0 && { $addToSet: { labelsIds: { $each: labelsIds } } }),
      ...(isNews && { $set: { "membership.isVisible": true, "membership.cannotBeHidden": true } }),
    },
    HERE_ONLY,
  );
}

/** The labels of the roles, but for those that the person has by another meeting or by the list of people. */
function labelsLost(roles: readonly MeetingRole[], profile: Profile, held: Selector): readonly string[] {
  const labelsIds = intersection(
    uniq(roles.flatMap(({ labelId }) => labelId ?? [])),
    profile.labelsIds ?? [],
  );
  const { communityId } = profile;
  const others = getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES);
  return labelsIds.filter((labelId) => {
    const $in = others.find({ communityId, labelId }, { fields: { _id: 1 } }).map(({ _id }) => _id);
    const selector = { ...held, rolesIds: { $in } };
    const isHeld = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).findOne(selector, {
      fields: { _id: 1 },
    });
    return !isHeld && !leaveToList(profile._id, labelId);
  });
}

/**
 * Takes back what a person had by a role that they lose: its label, and once no other meeting needs them to be found they
 * can hide again. With `previous`, what they were there before, it looks at this meeting too: they are something else in
 * it now.
 */
export function updateProfileOnRemove(membership: Membership, previous?: Membership): void {
  const lost = (previous ?? membership).getRoles().filter((role) => !role.isAttendee());
  if (lost.length === 0) return;
  const { _id, communityId, personId } = membership;
  const held = { ...(previous ? {} : { _id: { $ne: _id } }), personId, communityId };
  const profile = membership.getProfile();
  const labelsIds = profile ? labelsLost(lost, profile, held) : [];
  const shown = getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES).find({
    communityId,
    isSystem: { $ne: true },
  });
  const rolesIds = shown.fetch().flatMap((role) => (role.isAttendee() ? [] : [role._id]));
  const needed = { ...held, rolesIds: { $in: rolesIds } };
  const isNeeded = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).findOne(needed, {
    fields: { _id: 1 },
  });
  const canHide = !isNeeded && profile?.membership?.cannotBeHidden !== undefined;
  if (labelsIds.length === 0 && !canHide) return;
  profiles().update(
    { personId, communityId },
    {
      ...(labelsIds.length > 0 && { $pull: { labelsIds: { $in: [...labelsIds] } } }),
      ...(canHide && { $unset: { "membership.cannotBeHidden": "" } }),
    },
    HERE_ONLY,
  );
}

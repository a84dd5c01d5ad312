import { getCollection } from "korvessa-platform/collection/registry";
import type Membership from "korvessa-collections/models/meetings/membership";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { difference } from "korvessa-vendor/lodash";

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

/**
 * Lets the person hide again, once no other meeting needs them to be found. Forced, it looks at this one too: the person
 * has another role in it now.
 */
export function updateProfileOnRemove(membership: Membership, isForced = false): void {
  if (!isForced && membership.getRoles().every((role) => role.isAttendee())) return;
  const { _id, communityId, personId } = membership;
  const shown = getCollection(COLLECTIONS_NAMES.MEETINGS_ROLES).find({
    communityId,
    isSystem: { $ne: true },
  });
  const rolesIds = shown.fetch().flatMap((role) => (role.isAttendee() ? [] : [role._id]));
  const those = isForced ? {} : { _id: { $ne: _id } };
  const needed = { ...those, personId, communityId, rolesIds: { $in: rolesIds } };
  if (getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).findOne(needed, { fields: { _id: 1 } })) return;
  profiles().update(
    { personId, communityId, "membership.cannotBeHidden": { $exists: true } },
    { $unset: { "membership.cannotBeHidden": "" } },
    HERE_ONLY,
  );
}

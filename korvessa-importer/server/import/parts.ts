import type Profile from "korvessa-collections/models/people/profile";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { without } from "korvessa-vendor/lodash";

const { MEETINGS, MEETINGS_MEMBERSHIPS, MEETINGS_ROLES } = COLLECTIONS_NAMES;
const { ORGANIZATIONS_MEMBERSHIPS, ORGANIZATIONS_PROFILES } = COLLECTIONS_NAMES;

/** Who has one of these alone has a seat, or an answer to an invitation. */
const SEATS = without(Object.values(ROLES_KEYS), ROLES_KEYS.SPEAKER, ROLES_KEYS.TRADE_SHOW_HOST);

/** The session or the booth at which somebody has a part, by its name: others count on them there. */
export function partOf({
  personId,
  communityId,
}: Pick<Profile, "personId" | "communityId">): string | undefined {
  const memberships = getCollection(MEETINGS_MEMBERSHIPS).find({ personId, communityId }).fetch();
  const seats = new Set(
    memberships.length > 0
      ? getCollection(MEETINGS_ROLES).findRolesIdsByKey([communityId], { $in: SEATS })
      : [],
  );
  const onStage = memberships.filter(({ rolesIds = [] }) => rolesIds.some((id) => !seats.has(id)));
  const _id = { $in: onStage.flatMap(({ meetingId }) => meetingId ?? []) };
  const isPrivate = { $ne: true };
  const session =
    onStage.length > 0
      ? getCollection(MEETINGS).findOne({ _id, communityId, removedAt: null, isPrivate })
      : undefined;
  if (session) return session.name ?? "a session";
  const booth = getCollection(ORGANIZATIONS_MEMBERSHIPS).findOne({ personId, communityId });
  if (!booth) return undefined;
  const { organizationId } = booth;
  return getCollection(ORGANIZATIONS_PROFILES).findOne({ organizationId, communityId })?.name ?? "a booth";
}

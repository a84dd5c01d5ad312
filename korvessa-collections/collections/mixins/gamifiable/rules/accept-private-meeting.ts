/*
 * Awards the member whose update leaves them as having accepted a private meeting, with the
 * meeting as reference.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Award } from "korvessa-collections/collections/mixins/gamifiable/rules/award";
import type { Write } from "korvessa-collections/collections/mixins/gamifiable/rules";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ROLES_KEYS, type RoleKey } from "korvessa-utilities/constants/roles";

const { CANCELED, DECLINED, REQUESTOR, UNRESPONDED } = ROLES_KEYS;
/**
 * Acceptance has no role of its own here: it is the absence of these four.
 */
const OTHER_ANSWERS: readonly RoleKey[] = [CANCELED, DECLINED, REQUESTOR, UNRESPONDED];

export function acceptPrivateMeeting({ id, modifier }: Write): Award | undefined {
  // Checked first, so that updates which do not set roles cost no lookup.
  if (!modifier.$set?.["rolesIds"]) return undefined;
  const membership = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).findOne(id);
  const meeting = membership?.getMeeting();
  if (!membership || !meeting?.isPrivate) return undefined;
  const { mandatory, isTradeShow, isTalkNow, isChildTradeShow } = meeting;
  // Private meetings of these kinds earn nothing, whatever the member's role.
  if (mandatory || isTradeShow || isTalkNow || isChildTradeShow) return undefined;
  if (OTHER_ANSWERS.some((key) => membership.includesRole(key))) return undefined;
  return {
    profileId: membership.getProfile({ fields: { _id: 1 } })?._id,
    refIds: { meetingId: meeting._id },
  };
}

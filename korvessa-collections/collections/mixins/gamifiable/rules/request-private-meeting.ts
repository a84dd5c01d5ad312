import { getCollection } from "korvessa-platform/collection/registry";
import { isUncertain } from "korvessa-collections/collections/meetings/video/video-service";
import type { Award } from "korvessa-collections/collections/mixins/gamifiable/rules/award";
import type { Write } from "korvessa-collections/collections/mixins/gamifiable/rules";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { isEqual } from "korvessa-vendor/lodash";

/**
 * The write that has made somebody the requestor counts; what becomes of their membership later does not. A meeting that
 * the video service has yet to take counts once it has.
 */
export function requestPrivateMeeting({ id, previous }: Write): Award | undefined {
  const membership = getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).findOne(id);
  if (!membership || isEqual(membership.rolesIds, previous?.["rolesIds"])) return undefined;
  const meeting = membership.getMeeting();
  if (!meeting?.isPrivate || meeting.mandatory || meeting.isTalkNow || isUncertain(meeting)) return undefined;
  if (!membership.includesRequestorRole()) return undefined;
  return { profileId: membership.getProfile({ fields: { _id: 1 } })?._id };
}

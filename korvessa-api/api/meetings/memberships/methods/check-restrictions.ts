import { checkIsOpen } from "korvessa-collections/collections/meetings/memberships/admission";
import { isComing } from "korvessa-collections/collections/meetings/memberships/joining";
import { findMeeting } from "korvessa-api/api/meetings/memberships/methods/meeting";
import { isAdministrator } from "korvessa-api/utils/access/standing";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { participant } from "korvessa-api/utils/methods/participant";
import { step } from "korvessa-api/utils/methods/step";
import { atomic } from "korvessa-platform/collection/tables";
import type { MethodMixin } from "korvessa-platform/methods/validated-method";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * Refuses a meeting that is full or was called off, or that excludes one on the person's agenda. What follows happens in
 * the same transaction, so nobody else takes the seat meanwhile. Who is in the meeting already keeps their seat.
 */
const checkRestrictions = (): MethodMixin =>
  step((call, { selector, changes, doc }, next) => {
    const { communityId, personId: callerId } = participant(call);
    const personId = textOf(selector, "personId") ?? callerId;
    const meetingId = textOf(selector, "meetingId") ?? "";
    const memberships = collectionHere(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS);
    return atomic(() => {
      if (!isComing(memberships.findOne({ meetingId, personId, communityId }))) {
        // Who has joined without a connection hears of it when that is back.
        if (!isAdministrator(callerId, communityId)) checkIsOpen(findMeeting(meetingId, call));
        memberships.canCreateOrThrow({ meetingId, personId });
      }
      return next?.({ selector, changes, doc }) ?? null;
    });
  });

export default checkRestrictions;

import { getCollection } from "korvessa-platform/collection/registry";
import type { Modifier } from "korvessa-platform/documents/types";
import { MethodError } from "korvessa-platform/errors";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import { omitNullAndUndefinedValues } from "korvessa-utilities/common/objects";
import { logZEMLO } from "korvessa-utilities/common/logs/zemlo";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";
import type { ZoomMeeting } from "korvessa-utilities/lib/zoom/meetings";

const { MEETINGS, MEETINGS_MEMBERSHIPS } = COLLECTIONS_NAMES;

export const log = (message: string, data?: object): void => logZEMLO(`[zoom] ${message}`, data);

/** The meeting, or a refusal that stands in the log under the name of what was to be done. */
export function requireMeeting(meetingId: string | undefined, work: string, reason: string): Meeting {
  const meeting = meetingId ? getCollection(MEETINGS).findOne(meetingId) : undefined;
  if (meeting) return meeting;
  log(`${work} - error - meeting not found`, { meetingId });
  throw new MethodError(NOT_FOUND_ERROR, reason, { meetingId });
}

/** Stores what the service has answered, in the place of all that was known before. */
export const getExternalWebinarModifier = (meeting: ZoomMeeting): Modifier => {
  const { zoomMeetingId: id, zoomUserId, startUrl, joinUrl, licenseCapacity } = meeting;
  const externalWebinar = omitNullAndUndefinedValues({ id, zoomUserId, startUrl, joinUrl, licenseCapacity });
  return { $set: { externalWebinar } };
};

export function storeMeeting({ _id, communityId }: Meeting, answer: ZoomMeeting): void {
  const options = { communityId, noHooks: true };
  getCollection(MEETINGS).update(_id, getExternalWebinarModifier(answer), options);
}

/** The meeting is a new one there, so everybody needs a new way in. */
export function updateRegistrants({ _id: meetingId, communityId }: Meeting): void {
  const retry = { retries: 7, wait: 1000, backoff: "exponential" } as const;
  const memberships = getCollection(MEETINGS_MEMBERSHIPS).find(
    { meetingId, communityId },
    { fields: { _id: 1 } },
  );
  for (const { _id: membershipId } of memberships.documents())
    createJob({
      type: JOB_TYPES.MEETINGS_ZEMLO_UPDATE_REGISTRANTS,
      params: { membershipId },
      options: { retry },
    });
}

/** Stores a member's own way in. What is not given stays: who is a panelist may be registered too. */
export function updateMembership({
  joinUrl,
  zoomRegistrantId,
  zoomPanelistId,
  ...selector
}: Readonly<{
  joinUrl: string | undefined;
  zoomRegistrantId?: string | undefined;
  zoomPanelistId?: string | undefined;
  communityId: string;
  meetingId: string | undefined;
  personId: string | undefined;
}>): void {
  const given = omitNullAndUndefinedValues({
    "externalWebinar.joinUrl": joinUrl,
    "externalWebinar.registrantId": zoomRegistrantId,
    "externalWebinar.zoomPanelistId": zoomPanelistId,
  });
  const { communityId } = selector;
  getCollection(MEETINGS_MEMBERSHIPS).update(selector, { $set: given }, { communityId });
}

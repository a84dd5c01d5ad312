import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import { startup } from "korvessa-platform/startup";
import { videoService } from "korvessa-collections/collections/meetings/video/video-service";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_STATUS } from "korvessa-utilities/constants/jobs/status";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { refreshHosts } from "korvessa-utilities/lib/zoom/accounts";
import { hasVideoAccount } from "korvessa-utilities/lib/zoom/app-token";
import { findBookedPeriods, forgetBookings } from "korvessa-utilities/lib/zoom/hosts";
import { addPanelist } from "korvessa-utilities/lib/zoom/manager/add-panelist";
import { updateMembershipZemloData } from "korvessa-utilities/lib/zoom/manager/add-registrant";
import { check } from "korvessa-utilities/lib/zoom/manager/check-licenses";
import { createZoomMeeting } from "korvessa-utilities/lib/zoom/manager/create-zoom-meeting";
import { removePanelist } from "korvessa-utilities/lib/zoom/manager/remove-panelist";
import { removeZoomMeeting } from "korvessa-utilities/lib/zoom/manager/remove-zoom-meeting";
import { updateZoomMeeting } from "korvessa-utilities/lib/zoom/manager/update-zoom-meeting";

/** Members who meet in private are not kept from it by an installation that has no video service. */
async function createOrDoWithout(work: Parameters<typeof createZoomMeeting>[0]): Promise<void> {
  if (hasVideoAccount()) return createZoomMeeting(work);
  const meetings = getCollection(COLLECTIONS_NAMES.MEETINGS);
  const { meetingId } = work;
  const communityId = meetings.findOne(meetingId)?.communityId;
  if (communityId) meetings.disableForZEMLO({ meetingId, communityId });
}

videoService.provide({
  check,
  findBookedPeriods,
  createZoomMeeting: createOrDoWithout,
  updateZoomMeeting,
  removeZoomMeeting,
  addPanelist,
  removePanelist,
  updateMembershipZemloData,
});

const HOUR = 3_600_000;

/** A meeting that went on for longer than planned is told of for so long. */
const KEPT = 24 * HOUR;

const { MEETINGS_ZEMLO_CLEANUP_BOOKED_PERIODS } = JOB_TYPES;

/** Brings the known hosts and their bookings in line with how things are. */
handleJobs(MEETINGS_ZEMLO_CLEANUP_BOOKED_PERIODS, async () => {
  const over = {
    _id: { $in: forgetBookings(new Date(Date.now() - KEPT)) },
    "externalWebinar.isStarted": true,
  };
  // The word of their end was lost. As live meetings they could never be changed again.
  const hasEnded = { $set: { "externalWebinar.isStarted": false } };
  getCollection(COLLECTIONS_NAMES.MEETINGS).update(over, hasEnded, { multi: true, noHooks: true });
  await refreshHosts();
});

/** One job for all servers, which follows itself every hour. */
export function keepHostsCurrent(): void {
  if (!hasVideoAccount()) return;
  const jobs = getCollection("jobs");
  const type = MEETINGS_ZEMLO_CLEANUP_BOOKED_PERIODS;
  const { WAITING, READY, RUNNING } = JOB_STATUS;
  const status = { $in: [WAITING, READY, RUNNING].map(({ value }) => value) };
  const retry = { retries: 5, wait: 10_000, backoff: "exponential" } as const;
  // Two servers may start at the same time.
  atomic(() => {
    if (!jobs.findOne({ type, status })) jobs.create(type, {}, { repeat: { wait: HOUR }, retry });
  });
}

startup(keepHostsCurrent);

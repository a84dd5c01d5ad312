import { getCollection } from "korvessa-platform/collection/registry";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import { startup } from "korvessa-platform/startup";
import { videoService } from "korvessa-collections/collections/meetings/video/video-service";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { MEETINGS_ZEMLO_HOST_TYPES } from "korvessa-utilities/constants/meetings";
import { valuesOf } from "korvessa-utilities/constants/table";
import { refreshHosts } from "korvessa-utilities/lib/zoom/accounts";
import { hasVideoAccount } from "korvessa-utilities/lib/zoom/app-token";
import { findBookedPeriods, forgetBookings } from "korvessa-utilities/lib/zoom/hosts";
import { addPanelist } from "korvessa-utilities/lib/zoom/manager/add-panelist";
import { updateMembershipZemloData } from "korvessa-utilities/lib/zoom/manager/add-registrant";
import { check } from "korvessa-utilities/lib/zoom/manager/check-licenses";
import { createZoomMeeting } from "korvessa-utilities/lib/zoom/manager/create-zoom-meeting";
import { endOverdueMeetings } from "korvessa-utilities/lib/zoom/manager/end-overdue-meetings";
import { removePanelist } from "korvessa-utilities/lib/zoom/manager/remove-panelist";
import { removeZoomMeeting } from "korvessa-utilities/lib/zoom/manager/remove-zoom-meeting";
import { updateZoomMeeting } from "korvessa-utilities/lib/zoom/manager/update-zoom-meeting";

videoService.provide({
  isThere: hasVideoAccount,
  check,
  findBookedPeriods,
  createZoomMeeting,
  updateZoomMeeting,
  removeZoomMeeting,
  addPanelist,
  removePanelist,
  updateMembershipZemloData,
});

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

/** A meeting that went on for longer than planned is told of for so long. */
const KEPT = 24 * HOUR;

const {
  MEETINGS_ZEMLO_CLEANUP_BOOKED_PERIODS,
  MEETINGS_ZEMLO_END_OVERDUE,
  MEETINGS_ZEMLO_RECOVER_MISSING_ZOOM_DATA,
} = JOB_TYPES;

/** Whoever looks after the installation hears of live meetings that may find their host taken. */
function reportWrongBookings(): void {
  for (const type of valuesOf(MEETINGS_ZEMLO_HOST_TYPES))
    for (const isWebinar of [false, true])
      for (const meeting of getCollection(COLLECTIONS_NAMES.MEETINGS).findWithInconsistentBookedPeriodTime({
        type,
        isWebinar,
      })) {
        const { _id, startsAt, _endsAt, bookedPeriod } = meeting;
        _console.warn("A live meeting's host is booked for another time", {
          ...{ _id, startsAt, _endsAt },
          booked: { startsAt: bookedPeriod.startsAt, _endsAt: bookedPeriod._endsAt },
        });
      }
}

/** Brings the known hosts and their bookings in line with how things are. */
handleJobs(MEETINGS_ZEMLO_CLEANUP_BOOKED_PERIODS, async () => {
  const over = {
    _id: { $in: forgetBookings(new Date(Date.now() - KEPT)) },
    "externalWebinar.isStarted": true,
  };
  // The word of their end was lost. As live meetings they could never be changed again.
  const hasEnded = { $set: { "externalWebinar.isStarted": false } };
  getCollection(COLLECTIONS_NAMES.MEETINGS).update(over, hasEnded, { multi: true, noHooks: true });
  reportWrongBookings();
  await refreshHosts();
});

/** Whose registration has failed for good gets another chance. */
handleJobs(MEETINGS_ZEMLO_RECOVER_MISSING_ZOOM_DATA, () =>
  getCollection(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS).reprocessMembershipsMissingZoomData(),
);

handleJobs(MEETINGS_ZEMLO_END_OVERDUE, endOverdueMeetings);

/** One job of each kind for all servers, where there is an account at the service. */
export function keepHostsCurrent(): void {
  if (!hasVideoAccount()) return;
  const jobs = getCollection("jobs");
  jobs.keepRepeating(MEETINGS_ZEMLO_CLEANUP_BOOKED_PERIODS, HOUR);
  jobs.keepRepeating(MEETINGS_ZEMLO_END_OVERDUE, MINUTE);
  jobs.keepRepeating(MEETINGS_ZEMLO_RECOVER_MISSING_ZOOM_DATA, HOUR);
}

startup(keepHostsCurrent);

import { JobCollection } from "korvessa-platform/jobs/job-collection";
import { JOB_STATUS } from "korvessa-utilities/constants/jobs/status";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";

/** Work that outlives the call that asked for it. */
class ServerJobs extends JobCollection {
  /** Whether the leads and staff of a meeting are about to be counted. */
  isThereStaffCounterJobWaiting(meetingId: string): boolean {
    const type = JOB_TYPES.PRIVATE_MEETING_LEAD_STAFF_COUNTER;
    return this.findOne({ type, status: JOB_STATUS.WAITING.value, data: { meetingId } }) !== undefined;
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    jobs: ServerJobs;
  }
}

export const JobsCollection = new ServerJobs("jobs");

export default JobsCollection;

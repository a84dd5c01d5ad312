/*
 * Keeps the queue of jobs, accepts only known types, and removes the results of jobs that it
 * forgets. The single instance is made when the module is loaded.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Job } from "korvessa-platform/jobs/job";
import { JobCollection } from "korvessa-platform/jobs/job-collection";
import type { JobData } from "korvessa-platform/jobs/job-document";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_STATUS } from "korvessa-utilities/constants/jobs/status";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";

/** Work that outlives the call that asked for it. */
class ServerJobs extends JobCollection {
  constructor(name: string) {
    super(name, {
      indexes: {
        value: [
          ["type", "data.meetingId"],
          ["type", "data.campaignId"],
        ],
      },
    });
  }

  override newJobInstance(type: string, data?: JobData): Job {
    // Only own keys count, so an inherited name such as "toString" is refused as well.
    if (!Object.hasOwn(JOB_TYPES, type)) throw new Error(`Job of type '${type}' doesn't exist`);
    return super.newJobInstance(type, data);
  }

  /**
   * The outcomes refer to jobs by `jobId`, so they go along with them. The removal works on the
   * table directly, not through the collection's own `remove`.
   */
  protected override forget(ids: readonly string[]): void {
    getCollection(COLLECTIONS_NAMES.JOBS_RESULTS).table.remove({ jobId: { $in: ids } });
    super.forget(ids);
  }

  /** Whether the leads and staff of a meeting are about to be counted. */
  isThereStaffCounterJobWaiting(meetingId: string): boolean {
    const type = JOB_TYPES.PRIVATE_MEETING_LEAD_STAFF_COUNTER;
    // Only waiting jobs match: one that already runs doesn't count as about to start.
    const selector = { type, status: JOB_STATUS.WAITING.value, "data.meetingId": meetingId };
    return this.findOne({ ...selector, data: { meetingId } }) !== undefined;
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    jobs: ServerJobs;
  }
}

/**
 * Made directly, without `builder`, as this class doesn't descend from `StoredCollection`.
 */
export const JobsCollection = new ServerJobs("jobs");

export default JobsCollection;

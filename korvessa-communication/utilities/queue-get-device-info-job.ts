import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";

/** Has the push service asked what kind of phone this is. */
export default function queueGetDeviceInfoJob(communityId: string, playerId: string): void {
  createJob({
    type: JOB_TYPES.GET_DEVICE_INFO,
    params: { communityId, playerId },
    options: { priority: "normal", retry: 10 },
  });
}

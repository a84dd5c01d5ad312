/*
 * Gives the scheduling of recorded videos its way to the file service: loading the module hands
 * the operations to streamingService and registers a job handler. The handler asks for the state
 * of a video's workflows and, once they are finished, passes the result to scheduleWithMeeting if
 * the file is meant for autoplay. Creating a stream also adds its duration to the community's
 * usage.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import { setting } from "korvessa-platform/settings";
import { scheduleWithMeeting, streamingService } from "korvessa-collections/helpers/scheduled-stream";
import { Id, schema } from "korvessa-platform/schema/schema";
import { textsIn } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import {
  createAutoplayStream,
  getTranscodedAutoplayUrl,
  removeAutoplayStream,
  rescheduleAutoplayStream,
  runTranscodeWorkflows,
  updateWorkflowStatus,
} from "korvessa-utilities/lib/files/filestack";
import { fetchWorkflowStatus } from "korvessa-utilities/lib/files/transcoding";

const { COMMUNITIES, FILES } = COLLECTIONS_NAMES;

/** The workflows of the file service that make a video fit for streaming. */
const streamingWorkflows = (): string[] => textsIn(setting("filestackWorkflows"));

streamingService.provide({
  prepareVideo: async ({ communityId, url }) =>
    (await runTranscodeWorkflows({ communityId, workflows: streamingWorkflows(), url })) ?? undefined,
  getTranscodedAutoplayUrl,
  // The duration is split off because it only serves the count below; the rest goes to the file
  // service.
  async createAutoplayStream({ duration, ...wanted }) {
    const stream = await createAutoplayStream(wanted);
    // Whoever has asked tries again later.
    if (!stream) throw new Error("The streaming service has not taken the video");
    const { communityId } = wanted.meeting;
    const usage = { $inc: { autoplayUsage: duration } };
    // Counted after the stream exists, so a refused video adds nothing. Durations of 60 and then
    // 30 add 90.
    getCollection(COMMUNITIES).update(communityId, usage, { communityId, noHooks: true });
    return stream;
  },
  rescheduleAutoplayStream,
  removeAutoplayStream,
});

const jobSchema = schema({ communityId: Id, jobId: String });

/** Asks how far the file service is with a video. One that is ready can be scheduled. */
handleJobs(JOB_TYPES.SYNC_FILESTACK_WORKFLOW_STATUSES, async (job) => {
  const { jobId } = jobSchema.parse(job.data);
  const report = await fetchWorkflowStatus(jobId);
  // A job that belongs to no file leaves autoplay undefined: the status is still passed on, but
  // nothing gets scheduled.
  const autoplay = getCollection(FILES).findOne({ "workflows.jobId": jobId })?.isLivestreamEnabled;
  const finished = updateWorkflowStatus({ ...report, autoplay });
  if (finished && autoplay) scheduleWithMeeting(finished);
});

import { getCollection } from "korvessa-platform/collection/registry";
import { isFields } from "korvessa-platform/ejson";
import type File from "korvessa-collections/models/file";
import type { File as FileFields } from "korvessa-schema/models/file";
import { _console } from "korvessa-utilities/common/console";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FILESTACK_WORKFLOW } from "korvessa-utilities/constants/files";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { valuesOf } from "korvessa-utilities/constants/table";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";
import { requestFilestackApi } from "korvessa-utilities/lib/files/request";

/**
 * The file service prepares uploaded videos for streaming. That takes minutes or hours, so it is asked from time to
 * time how far it is.
 */

export type Workflow = NonNullable<FileFields["workflows"]>[number];
type Status = Workflow["status"];

const { PENDING, FINISHED, FAILED } = FILESTACK_WORKFLOW.STATUSES;

const SECOND = 1000;
const FIRST_LOOK = 30 * SECOND;
const LONGEST_PAUSE = 30 * 60 * SECOND;

/** With the pauses above about a day. */
const MOST_LOOKS = 50;

const isFinal = (status: string | undefined): boolean => status === FINISHED || status === FAILED;

/** The service may come to use more words for work that is under way. */
const toStatus = (text: string | undefined): Status =>
  valuesOf(FILESTACK_WORKFLOW.STATUSES).find((status) => status === text) ?? PENDING;

const lookAfter = (communityId: string, jobId: string, delay: number): void =>
  void createJob({
    type: JOB_TYPES.SYNC_FILESTACK_WORKFLOW_STATUSES,
    params: { communityId, jobId },
    options: { delay, retry: { retries: 7, wait: 30 * SECOND, backoff: "exponential" } },
  });

/**
 * Starts workflows on the file at an address. Answers those that have started, for the file's `workflows`; null when
 * the address names no file.
 */
export async function runTranscodeWorkflows({
  communityId,
  workflows,
  url,
}: Readonly<{ communityId: string; workflows: readonly string[]; url: string }>): Promise<Workflow[] | null> {
  const handle = url.split("/").at(-1);
  if (!handle) return null;
  const started: Workflow[] = [];
  for (const id of workflows)
    try {
      const answer = await requestFilestackApi({
        method: "GET",
        path: `/run_workflow=id:${id}/${handle}`,
        scopes: ["runWorkflow", "read", "convert"],
      });
      const [workflowId, jobId] = [textOf(answer, "workflow"), textOf(answer, "jobid")];
      if (!workflowId || !jobId) throw new Error("An answer without a job");
      started.push({ workflowId, jobId, status: toStatus(textOf(answer, "status")) });
    } catch (error) {
      _console.error(`AUTOPLAY: Error triggering workflow for filestack file: ${handle}\n`, error);
    }
  for (const { jobId } of started) lookAfter(communityId, jobId, FIRST_LOOK);
  return started;
}

export type WorkflowReport = Readonly<{
  jobId: string;
  status: Status;
  error?: string | undefined;
  /** Where the prepared video lies. */
  url?: string | undefined;
}>;

/** The first video among the results of a workflow's tasks. */
function videoIn(results: unknown): string | undefined {
  for (const result of isFields(results) ? Object.values(results) : []) {
    const data = memberOf(result, "data");
    const type = textOf(data, "mimetype") ?? textOf(data, "type");
    if (type?.startsWith("video/")) return textOf(data, "url");
  }
  return undefined;
}

/** How far the file service is with a job. While it cannot say, the job counts as under way, and is given up in time. */
export async function fetchWorkflowStatus(jobId: string): Promise<WorkflowReport> {
  const path = `/workflow_status=job_id:${jobId}`;
  let answer: unknown;
  try {
    answer = await requestFilestackApi({ method: "GET", path, scopes: ["runWorkflow", "read"] });
  } catch (error) {
    _console.error(`AUTOPLAY: The file service does not say how far it is with ${jobId}:`, error);
    return { jobId, status: PENDING };
  }
  const status = toStatus(textOf(answer, "status"));
  const error = status === FAILED ? (textOf(answer, "error") ?? "No reason given") : undefined;
  return { jobId, status, error, url: videoIn(memberOf(answer, "results")) };
}

/**
 * Notes how far a workflow is. What is finished or has failed stays so. Answers the file when its workflow has just
 * finished well.
 */
export function updateWorkflowStatus({
  autoplay = false,
  ...report
}: WorkflowReport & Readonly<{ autoplay?: boolean | undefined }>): File | null {
  const { jobId, status } = report;
  const file = getCollection(COLLECTIONS_NAMES.FILES).findOne({ "workflows.jobId": jobId });
  const workflow = file?.workflows?.find((each) => each.jobId === jobId);
  if (!file || !workflow || isFinal(workflow.status)) return null;
  if (!isFinal(status)) return lookAgain(file, workflow);
  const error = report.error ?? (status === FAILED ? "No reason given" : undefined);
  note(
    file,
    { ...workflow, status, ...(error ? { error } : { url: report.url }) },
    {
      ...(error && autoplay && { autoplayError: "File failed to transcode" }),
    },
  );
  return error ? null : file;
}

function note({ _id, communityId }: File, workflow: Workflow, fields: object = {}): void {
  const selector = { _id, communityId, "workflows.jobId": workflow.jobId };
  const $set = { "workflows.$": workflow, ...fields };
  getCollection(COLLECTIONS_NAMES.FILES).update(selector, { $set }, { communityId });
}

/** The pauses become longer, and after a day the service is taken to have lost the job. */
function lookAgain(file: File, workflow: Workflow): null {
  const { jobId, retries = 0 } = workflow;
  if (retries >= MOST_LOOKS) return updateLost(file, workflow);
  const delay = Math.min(FIRST_LOOK * 2 ** retries, LONGEST_PAUSE);
  note(file, { ...workflow, retries: retries + 1, nextCheck: new Date(Date.now() + delay) });
  lookAfter(file.communityId, jobId, delay);
  return null;
}

function updateLost(file: File, { jobId }: Workflow): null {
  const error = "The file service has not finished in time";
  updateWorkflowStatus({ jobId, status: FAILED, error, autoplay: file.isLivestreamEnabled });
  return null;
}

/** The address of a file's video as it can be streamed. */
export const getTranscodedAutoplayUrl = ({ workflows = [] }: Pick<File, "workflows">): string | undefined =>
  workflows.findLast(({ status, url }) => status === FINISHED && url)?.url;

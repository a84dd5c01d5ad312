import type { ReportedWrite } from "korvessa-collections/collections/helpers/webhooks";
import { HOOK_ACTION_TYPES } from "korvessa-collections/collections/helpers/webhooks";
import { INTEGRATIONS } from "korvessa-importer/constants/integrations";
import { sleep } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { SyncWebhookError } from "korvessa-importer/server/webhooks/sync-webhook-error";
import { findCollection, getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { isFields } from "korvessa-platform/ejson";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import { type Job, waitFor } from "korvessa-platform/jobs/job";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { keysOf, valuesOf } from "korvessa-utilities/constants/table";

const named = schema({
  communityId: String,
  integration: { type: String, allowedValues: keysOf(INTEGRATIONS) },
  hookActionType: {
    type: String,
    allowedValues: valuesOf(HOOK_ACTION_TYPES),
    defaultValue: HOOK_ACTION_TYPES.AFTER_UPDATE,
  },
  /** Somebody wants it now: nothing has happened to the document. */
  isOnDemand: { type: Boolean, optional: true },
});

const LOOK_AGAIN = 200;

/** What a job tells its action: the write, as it was reported. */
function readWrite({ data }: Job): DocumentOf<typeof named> & ReportedWrite {
  const { document, selector, removedItems } = data;
  return {
    ...named.parse(data),
    collectionName: textOf(data, "collectionName") ?? null,
    ...(isFields(document) && { document }),
    ...((typeof selector === "string" || isFields(selector)) && { selector }),
    ...(Array.isArray(removedItems) && { removedItems }),
  };
}

/** What has changed again since is told as it is by now: the newer change may have arrived already. */
function asItIsNow(write: ReturnType<typeof readWrite>): typeof write {
  const { communityId, collectionName, document: written } = write;
  if (!written) return write;
  const selector = { _id: memberOf(written, "_id"), communityId };
  const [document] = findCollection(collectionName ?? "")?.table.find({ selector, limit: 1 }) ?? [];
  return document ? { ...write, document } : write;
}

function findSync({ integration, collectionName, hookActionType, isOnDemand }: ReturnType<typeof readWrite>) {
  const name = keysOf(INTEGRATIONS).find((each) => each === integration);
  const { hookActions = {}, onDemand = {} } = (name && INTEGRATIONS[name]) ?? {};
  const collection = collectionName ?? "";
  const sync = isOnDemand ? onDemand[collection] : hookActions[collection]?.[hookActionType]?.sync;
  if (sync) return sync;
  throw new SyncWebhookError(`${integration} hears of no such change in ${collectionName}`, true);
}

/** What a write is about. Who leaves a meeting and joins it again has another membership then. */
const subjectsOf = ({ document, removedItems }: ReportedWrite): string[] =>
  (removedItems ?? [document]).map((item) =>
    textOf(item, "meetingId")
      ? `${textOf(item, "meetingId")} ${textOf(item, "personId")}`
      : String(textOf(item, "_id")),
  );

/**
 * The jobs that tell a system of the same work one after the other, in whatever process: the first may give it the
 * outside id by which the next one knows it, and the last one to arrive there stays.
 */
async function oneAfterTheOther(
  job: Job,
  subjects: readonly string[],
  work: () => Promise<unknown>,
): Promise<void> {
  const jobs = getCollection("jobs");
  const others = {
    _id: { $ne: job._id },
    type: job.type,
    status: "running",
    "data.atWorkOn": { $in: subjects },
    "data.integration": textOf(job.data, "integration"),
  };
  const isFree = (): boolean =>
    atomic(() => !jobs.findOne(others) && jobs.update(job._id, { $set: { "data.atWorkOn": subjects } }) > 0);
  // A process that was ended has left its mark: two such jobs would wait for each other.
  jobs.update(job._id, { $unset: { "data.atWorkOn": "" } });
  while (!isFree()) {
    job.signal.throwIfAborted();
    await sleep(LOOK_AGAIN);
  }
  try {
    await work();
  } finally {
    jobs.update(job._id, { $unset: { "data.atWorkOn": "" } });
  }
}

/**
 * In milliseconds: whoever stops a server may end it after ten seconds. What has not been answered by then is told after the
 * next start.
 */
const LAST_WAIT = 5000;

const stopped = ({ signal }: Job): Promise<never> =>
  new Promise((_, reject) => {
    const end = (): void => void setTimeout(() => reject(signal.reason), LAST_WAIT).unref();
    signal.addEventListener("abort", end, { once: true });
  });

/** A system that keeps so many jobs waiting counts as away, and is told of the rest later: each of them costs the server time. */
const MOST_WAITING = 50;

/** The jobs that wait for long, and for which event's system. */
const waiting = new Map<Job, string>();

handleJobs(JOB_TYPES.SYNC_WEBHOOK, async (job) => {
  try {
    const write = readWrite(job);
    const system = `${write.integration} ${write.communityId}`;
    if ([...waiting.values()].filter((each) => each === system).length >= MOST_WAITING)
      throw new Error(`${write.integration} does not answer`);
    const sync = () => findSync(write)(asItIsNow(write));
    const told = oneAfterTheOther(job, subjectsOf(write), sync);
    await waitFor(Promise.race([told, stopped(job)]), (end) => {
      waiting.set(job, system);
      return job.aside(end);
    });
  } catch (error) {
    if (!(error instanceof SyncWebhookError && error.isFatal)) throw error;
    job.fail(error, { isFinal: true });
  } finally {
    waiting.delete(job);
  }
});

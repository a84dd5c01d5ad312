/*
 * Stores how a job ended and ends the job with a reference to it. `finishJob` writes the outcome,
 * marks the job as done or failed with the id of that outcome, tells the callback, and answers the
 * stored document. An error takes the place of the result's data, as text where it has any.
 */
import type { NewDocument } from "korvessa-platform/collection/collection";
import { atomic } from "korvessa-platform/collection/tables";
import { MethodError } from "korvessa-platform/errors";
import type { Job } from "korvessa-platform/jobs/job";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import * as jobsResultsQueries from "korvessa-collections/query-builders/jobs-results";
import jobResultSchema from "korvessa-schema/models/jobs-results/job-result";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** What the browser shows of an error. */
function textOf(error: unknown): unknown {
  // Comes before the check for ordinary errors, so that the reason is used, or the error code when
  // there is none.
  if (error instanceof MethodError) return error.reason ?? String(error.error);
  return error instanceof Error ? error.message : error;
}

/** How jobs have ended, for those who wait for them. */
class JobsResultsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.JOBS_RESULTS,
    schema: jobResultSchema,
  }),
  hooks,
  timestampable,
  persistable,
  redisNamespaceble,
  queryable2(jobsResultsQueries),
) {
  /** Ends a job and leaves its outcome to whoever waits for it. Answers the stored outcome. */
  finishJob(
    result: NewDocument,
    job: Job,
    callback?: ((ended: Readonly<{ resultId: string }>) => void) | null,
    error?: unknown,
  ): this["record"] | undefined {
    // The outcome and the end of the job belong together: a job must not point to an outcome that
    // wasn't kept.
    const resultId = atomic(() => {
      // Later spreads win. With data `{ url: "/a" }` and the error "disk full", what is stored is
      // `{ error: "disk full" }`.
      const outcome = { jobId: job._id, ...result, ...(error ? { data: { error: textOf(error) } } : {}) };
      const id = this.insert(outcome, { pushToRedis: true });
      // Any falsy error, such as undefined or null, counts as success.
      if (error) job.fail({ resultId: id });
      else job.done({ resultId: id });
      return id;
    });
    // Called only after the atomic part, so whoever is told the id can already look it up.
    callback?.({ resultId });
    // Reads the document back, so the caller also gets fields added on the way in, such as
    // `updatedAt`.
    return this.findOne(resultId);
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "jobs.results": JobsResultsCollection;
  }
}

export const JobsResults = builder(JobsResultsCollection, COLLECTIONS_NAMES.JOBS_RESULTS);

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
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "jobs.results": JobsResultsCollection;
  }
}

export const JobsResults = builder(JobsResultsCollection, COLLECTIONS_NAMES.JOBS_RESULTS);

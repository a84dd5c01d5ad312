/*
 * Keeps the import jobs and defines what happens to them as a group. Storage, queries and removal
 * come from the mixins; the class adds the activation of feeds and a hook that runs before jobs
 * are removed. That hook starts a chain: removing runs calls the hook of their own collection,
 * which removes the logs.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import common from "korvessa-collections/collections/mixins/common";
import hooks, { type BeforeRemove } from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import removable from "korvessa-collections/collections/mixins/removable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import * as importJobsQueries from "korvessa-collections/query-builders/data-import/import-jobs";
import importJobSchema from "korvessa-schema/models/data-import/import-job/import-job";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { IMPORT_JOB_DATA_SOURCES } from "korvessa-utilities/constants/data-import";

/** Which files and outside systems data is imported from, and how. */
class ImportJobsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.IMPORT_JOBS,
    schema: importJobSchema,
    associations: {
      person: COLLECTIONS_NAMES.PEOPLE,
    },
  }),
  hooks,
  common,
  timestampable,
  redisNamespaceble,
  queryable2(importJobsQueries),
  persistable,
  removable,
) {
  /** Has all feeds of a community fetch their data again, on nobody's behalf. */
  activateAllDataFeeds(communityId: string): number {
    // The dotted paths change two fields and leave the rest of feedInfo as it is. Without multi
    // only one feed would be updated. The result is the number of jobs updated, and file uploads
    // are not among them.
    return this.update(
      { communityId, dataSource: IMPORT_JOB_DATA_SOURCES.DATA_FEED },
      { $set: { "feedInfo.active": true, "feedInfo.personId": null } },
      { multi: true },
    );
  }

  /** The runs of a job go with it. */
  override beforeRemove(...[selector, options, context]: BeforeRemove): boolean | void {
    // The selector speaks of jobs, while runs know only the job's id, so the ids are read while
    // the jobs still exist. If no job matches, $in gets an empty list and no run is removed.
    const importJobId = { $in: this.find(selector, { fields: { _id: 1 } }).map(({ _id }) => _id) };
    getCollection(COLLECTIONS_NAMES.IMPORT_RUNS).remove({ importJobId });
    return super.beforeRemove(selector, options, context);
  }
}

/**
 * Merging into this interface gives getCollection("import-jobs") the type of this class, with
 * activateAllDataFeeds on it.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "import-jobs": ImportJobsCollection;
  }
}

export default builder(ImportJobsCollection, COLLECTIONS_NAMES.IMPORT_JOBS);

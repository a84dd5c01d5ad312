import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import removable from "korvessa-collections/collections/mixins/removable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import * as importJobsQueries from "korvessa-collections/query-builders/data-import/import-jobs";
import importJobSchema from "korvessa-schema/models/data-import/import-job/import-job";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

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
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "import-jobs": ImportJobsCollection;
  }
}

export default builder(ImportJobsCollection, COLLECTIONS_NAMES.IMPORT_JOBS);

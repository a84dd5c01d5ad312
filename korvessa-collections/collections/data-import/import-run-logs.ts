/*
 * Stores the log entries of import runs and finds those of one run. The entries are removed from
 * outside, by the hook of the runs' collection, which passes the ids of the runs that are going.
 */
import type { Cursor } from "korvessa-platform/collection/cursor";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import aggregatable from "korvessa-collections/collections/mixins/aggregatable";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { mix } from "korvessa-collections/helpers/mix";
import * as importRunLogsQueries from "korvessa-collections/query-builders/data-import/import-run-logs";
import importRunLogSchema from "korvessa-schema/models/data-import/import-run-log/import-run-log";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** What became of each row of an import. */
class ImportRunLogs extends mix(
  stored({
    name: COLLECTIONS_NAMES.IMPORT_RUN_LOGS,
    schema: importRunLogSchema,
  }),
  aggregatable,
  persistable,
  redisNamespaceble,
  queryable2(importRunLogsQueries),
) {
  /**
   * The run's id alone is enough here; no community is asked for. A run without entries gives a
   * cursor whose count is 0.
   */
  findByImportRunId({ importRunId }: Readonly<{ importRunId: string }>): Cursor<this["record"]> {
    return this.find({ importRunId });
  }
}

/**
 * Lets getCollection("import-run-logs") return this class, so that callers can use
 * findByImportRunId without a cast.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "import-run-logs": ImportRunLogs;
  }
}

export const ImportRunLogsCollection = builder(ImportRunLogs, COLLECTIONS_NAMES.IMPORT_RUN_LOGS);

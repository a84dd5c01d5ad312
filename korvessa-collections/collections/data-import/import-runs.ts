/*
 * Stores the runs of imports and clears away what hangs on them before they are removed. The hook
 * turns the selector into ids, removes the raw contents and the logs by these ids, and then passes
 * on to the mixins' own hook. It also serves the removal of a job, which removes its runs through
 * this collection.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { currentTables } from "korvessa-platform/collection/tables";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import common from "korvessa-collections/collections/mixins/common";
import hooks, { type BeforeRemove } from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import importRunSchema from "korvessa-schema/models/data-import/import-run/import-run";
import { _console } from "korvessa-utilities/common/console";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Each run of an import. */
class ImportRuns extends mix(
  stored({
    name: COLLECTIONS_NAMES.IMPORT_RUNS,
    schema: importRunSchema,
  }),
  hooks,
  common,
  timestampable,
  persistable,
) {
  /** The logs of a run go with it, and what the outside system had sent. */
  override beforeRemove(...[selector, options, context]: BeforeRemove): boolean | void {
    const logs = getCollection(COLLECTIONS_NAMES.IMPORT_RUN_LOGS);
    // Read before anything is removed, since logs and contents can be found only by the ids of the
    // runs.
    const importRunId = { $in: this.find(selector, { fields: { _id: 1 } }).map(({ _id }) => _id) };
    // The contents have the run's id as their own _id, so they are matched by _id and not by
    // importRunId.
    currentTables().open(COLLECTIONS_NAMES.IMPORT_RUN_JSON_CONTENTS).remove({ _id: importRunId });
    // The clock starts after the contents are gone: the printed time is about the logs.
    const start = performance.now();
    const count = logs.remove({ importRunId });
    // What a command prints is its answer: an import has removed them before, a few at a time.
    if (count > 0) {
      _console.warn(`[${logs._name}] Removed ${count} Import Run Logs`);
      _console.warn(`before:remove:import:runs: ${(performance.now() - start).toFixed(1)}ms`);
    }
    return super.beforeRemove(selector, options, context);
  }
}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "import-runs": ImportRuns;
  }
}

export const ImportRunsCollection = builder(ImportRuns, COLLECTIONS_NAMES.IMPORT_RUNS);

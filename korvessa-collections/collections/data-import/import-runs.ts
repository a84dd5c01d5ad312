import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import importRunSchema from "korvessa-schema/models/data-import/import-run/import-run";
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
) {}

declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "import-runs": ImportRuns;
  }
}

export const ImportRunsCollection = builder(ImportRuns, COLLECTIONS_NAMES.IMPORT_RUNS);

export default ImportRunsCollection;

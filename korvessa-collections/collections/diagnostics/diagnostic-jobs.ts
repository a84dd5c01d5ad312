/*
 * Sets up the collection of diagnostic jobs from a name, a schema and shared mixins, and exports
 * what builder makes of the class. The class body is empty, so its behaviour comes from the mixins
 * alone, and the registry learns its type under the collection's name.
 */
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import common from "korvessa-collections/collections/mixins/common";
import hooks from "korvessa-collections/collections/mixins/hooks";
import persistable from "korvessa-collections/collections/mixins/persistable";
import removable from "korvessa-collections/collections/mixins/removable";
import { timestampable } from "korvessa-collections/collections/mixins/timestampable";
import { mix } from "korvessa-collections/helpers/mix";
import diagnosticJobSchema from "korvessa-schema/models/diagnostics/diagnostic-job";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Checks of a community, and what they have found and mended. */
class DiagnosticJobsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.DIAGNOSTIC_JOBS,
    schema: diagnosticJobSchema,
  }),
  hooks,
  common,
  timestampable,
  persistable,
  removable,
) {}

/**
 * Merges a type into the registry's interface; nothing of this exists at run time.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "diagnostic-jobs": DiagnosticJobsCollection;
  }
}

export default builder(DiagnosticJobsCollection, COLLECTIONS_NAMES.DIAGNOSTIC_JOBS);

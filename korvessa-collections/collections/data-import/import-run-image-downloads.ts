/*
 * Stores the pictures still to be downloaded for an import and finds those of one run. Reading,
 * writing and the queries come from the mixins, and the built collection is the default export.
 */
import type { Cursor } from "korvessa-platform/collection/cursor";
import builder from "korvessa-collections/collections/helpers/builder";
import { stored } from "korvessa-collections/collections/helpers/stored";
import persistable from "korvessa-collections/collections/mixins/persistable";
import queryable2 from "korvessa-collections/collections/mixins/queryable2";
import { redisNamespaceble } from "korvessa-collections/collections/mixins/redis-namespaceble";
import { mix } from "korvessa-collections/helpers/mix";
import * as imageDownloadsQueries from "korvessa-collections/query-builders/data-import/import-run-image-downloads";
import importRunImageDownloadSchema from "korvessa-schema/models/data-import/import-run-image-download/import-run-image-download";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Pictures that an import has yet to fetch. */
class ImportRunImageDownloadsCollection extends mix(
  stored({
    name: COLLECTIONS_NAMES.IMPORT_RUN_IMAGE_DOWNLOADS,
    schema: importRunImageDownloadSchema,
  }),
  persistable,
  redisNamespaceble,
  queryable2(imageDownloadsQueries),
) {
  /**
   * Both ids have to match, so a run's id together with another community's id finds nothing. The
   * result is a cursor, which leaves it to the caller to count, map or fetch.
   */
  findByImportRunId({
    communityId,
    importRunId,
  }: Readonly<{ communityId: string; importRunId: string }>): Cursor<this["record"]> {
    return this.find({ communityId, importRunId });
  }
}

/**
 * The key has to equal the collection's name, as getCollection takes its type from here.
 */
declare module "korvessa-platform/collection/registry" {
  interface Collections {
    "import-run-image-downloads": ImportRunImageDownloadsCollection;
  }
}

export default builder(ImportRunImageDownloadsCollection, COLLECTIONS_NAMES.IMPORT_RUN_IMAGE_DOWNLOADS);

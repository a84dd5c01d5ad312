import { digestValues, noteImport } from "korvessa-importer/server/import/last-import";
import { MODELS } from "korvessa-importer/server/import/import-record";
import { readerOf } from "korvessa-importer/server/import/row-work";
import { getCollection } from "korvessa-platform/collection/registry";
import { eachInBatches } from "korvessa-platform/store/batches";
import type { Migration } from "korvessa-platform/store/migrations";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { attempt } from "korvessa-vendor/lodash";

const { COMMUNITIES, IMPORT_JOBS, IMPORT_RUN_LOGS, IMPORT_RUNS } = COLLECTIONS_NAMES;

/** It was not known what the last import had brought, so that the next one took back what members had changed. */
export const rememberImports: Migration = {
  number: 9,
  name: "remember what the last imports have brought",
  run: async (store) => {
    const fields = { dataFeedJsonContent: 0 } as const;
    for (const run of getCollection(IMPORT_RUNS)
      .find({}, { sort: { ranAt: 1 }, fields })
      .fetch()) {
      const { _id: importRunId, communityId } = run;
      const community = getCollection(COMMUNITIES).findOne(communityId);
      const model = MODELS[getCollection(IMPORT_JOBS).findOne(run.importJobId)?.dataModelName ?? ""];
      // What the columns have filled may be gone.
      const read = community && model && attempt(readerOf, run, community, model.collectionName);
      if (!read || read instanceof Error) continue;
      const brought = { importRunId, communityId, errored: false, removed: false };
      await eachInBatches(store, IMPORT_RUN_LOGS, brought, ({ linkToEntity, inputRowRaw }) => {
        if (typeof linkToEntity !== "string") return;
        const row = attempt(() => read(JSON.parse(String(inputRowRaw))));
        if (!(row instanceof Error)) noteImport(linkToEntity, digestValues(row), { community });
      });
    }
  },
};

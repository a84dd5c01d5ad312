import { dropUpload } from "korvessa-api/api/files/keep-upload";
import { registeredCollections } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { handleJobs } from "korvessa-platform/jobs/handlers";
import { eachInBatches } from "korvessa-platform/store/batches";
import { currentStore } from "korvessa-platform/store/current";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { clearUpLater, handlesIn, ownFiles, toUpload } from "korvessa-utilities/lib/files/own-files";

const { IMPORT_RUN_JSON_CONTENTS, IMPORT_RUN_LOGS, SYSTEM_EVENTS } = COLLECTIONS_NAMES;

/** What only tells what was there once. */
const LOGS: readonly unknown[] = [
  IMPORT_RUN_JSON_CONTENTS,
  IMPORT_RUN_LOGS,
  SYSTEM_EVENTS,
  "jobs",
  ownFiles._name,
];

const left = { leftAt: { $ne: null } };

/** Those among the files that some stored record names. */
async function findNamed(handles: ReadonlySet<string>, signal: AbortSignal): Promise<Set<string>> {
  const named = new Set<string>();
  for (const { _name } of registeredCollections())
    if (_name !== null && !LOGS.includes(_name))
      await eachInBatches(currentStore(), _name, {}, (record) => {
        signal.throwIfAborted();
        for (const handle of handlesIn(record)) if (handles.has(handle)) named.add(handle);
      });
  return named;
}

/** Removes the files that have lost their last record. Events that were made as copies show the pictures of the first. */
handleJobs(JOB_TYPES.CLEANUP_FILES, async ({ signal }) => {
  const files = ownFiles.find(left).fetch();
  if (files.length === 0) return;
  const named = await findNamed(new Set(files.map(({ _id }) => _id)), signal);
  for (const file of files)
    // One that was left again meanwhile has lost a record since.
    if (named.has(file._id))
      ownFiles.update({ _id: file._id, leftAt: file.leftAt }, { $unset: { leftAt: "" } });
    else await dropUpload(toUpload(file));
  // Others have come meanwhile, as from a large event that is still being removed.
  atomic(() => ownFiles.find(left, { limit: 1 }).count() > 0 && clearUpLater(60_000), { mayRepeat: true });
});

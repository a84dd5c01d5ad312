import { openStoredData } from "imports/manage/data";
import { findEvent } from "imports/manage/find-event";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import type { ImportJob } from "korvessa-schema/models/data-import/import-job/import-job";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { IMPORT_JOB_DATA_SOURCES, IMPORT_JOB_STATUS } from "korvessa-utilities/constants/data-import";
import type { CommandType } from "korvessa-vendor/commander";

const { ERRORED, IMPORTING, QUEUED } = IMPORT_JOB_STATUS;

function describe({ feedInfo, status, lastRanAt, frequencyInMin, errorDetails }: ImportJob): string {
  const rhythm = feedInfo?.active ? `every ${frequencyInMin ?? 60} minutes` : "switched off";
  const last = lastRanAt ? `, last on ${lastRanAt.toISOString()}` : "";
  const reason = status === ERRORED ? `\n    ${errorDetails?.split("\n")[0]}` : "";
  return `  ${feedInfo?.name}: ${rhythm}, ${status}${last}${reason}`;
}

type Options = Readonly<{ on?: string; off?: string; unlock?: string }>;

export function feeds(program: CommandType): void {
  program
    .command("feeds")
    .description("shows the outside systems from which the servers import by themselves, and switches them")
    .argument("<event>", "its slug, domain or id")
    .option("--on <feed>", "has it imported again and again")
    .option("--off <feed>", "leaves it alone")
    .option("--unlock <feed>", "frees one that hangs, to be imported anew")
    .action(async (named: string, { on, off, unlock }: Options) => {
      await openStoredData();
      const scope = { communityId: findEvent(named)._id, dataSource: IMPORT_JOB_DATA_SOURCES.DATA_FEED };
      const jobs = getCollection(COLLECTIONS_NAMES.IMPORT_JOBS);
      const change = (name: string | undefined, selector: Selector, $set: Fields, $unset = {}): void => {
        if (name === undefined) return;
        const found = jobs.findOne({ ...scope, "feedInfo.name": name });
        if (!found) throw new Error(`The event has no feed "${name}"`);
        if (jobs.update({ _id: found._id, ...selector }, { $set, ...$unset }) === 0)
          throw new Error(`"${name}" does not hang: it is ${found.status}`);
      };
      change(on, {}, { "feedInfo.active": true });
      change(off, {}, { "feedInfo.active": false });
      // The run that hung is not gone on with.
      const fresh = { $unset: { importRunToUpdateId: "" } };
      change(unlock, { status: { $in: [IMPORTING, ERRORED] } }, { status: QUEUED }, fresh);
      const all = jobs.find(scope).fetch();
      console.log(all.length > 0 ? all.map(describe).join("\n") : "The event has no feeds.");
    });
}

import { lastImports } from "korvessa-collections/collections/data-import/last-imports";
import type Community from "korvessa-collections/models/communities/community";
import { ImportContext } from "korvessa-importer/server/import/context";
import { MODELS } from "korvessa-importer/server/import/import-record";
import { findLeft } from "korvessa-importer/server/import/last-import";
import { compareWithLast } from "korvessa-importer/server/import/losses";
import { Sheet } from "korvessa-importer/server/import/sheet";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { othersTurn } from "korvessa-platform/turns";
import type { ImportJob } from "korvessa-schema/models/data-import/import-job/import-job";
import { textOf } from "korvessa-utilities/common/operation";
import { chunk, uniq } from "korvessa-vendor/lodash";

type Job = ImportJob & Readonly<{ _id: string }>;

/** So many are written at a stretch. */
const AT_ONCE = 20;

const NAMES = ["name", "firstName", "lastName"];

/** What somebody or something is called here. */
export const describeRecord = (record: object): string =>
  NAMES.flatMap((field) => textOf(record, field) ?? []).join(" ") || "(without a name)";

/** Sessions and booths whose id is another one's by now. Of people that is told beside whoever has it. */
const findReplaced = (context: ImportContext): readonly string[] =>
  context.kind === "people" || !context.sheet.isWhole
    ? []
    : findLeft(context).flatMap(({ _id, isMissing }) => (isMissing ? [] : _id));

/**
 * Notes for whom and for what a list has no row any more, and answers their names, once for each. They stay: a missing row says
 * nothing. What has got another id meanwhile has another note.
 */
export async function noteMissing(
  notes: readonly string[],
  context: ImportContext,
): Promise<readonly string[]> {
  const { collectionName } = context;
  const names: string[] = [];
  for (const some of chunk([...notes, ...findReplaced(context)], AT_ONCE)) {
    const found = atomic(() =>
      some.flatMap((_id) => {
        const note = lastImports.findOne(_id);
        const record = note && getCollection(collectionName).findOne({ _id: note.recordId, removedAt: null });
        if (!record) return [];
        lastImports.update(_id, { $set: { isMissing: true } });
        return describeRecord(record);
      }),
    );
    names.push(...found);
    await othersTurn();
  }
  return names;
}

/** The same of a feed whose system answers with nothing at all: there may be nothing left, or something is wrong there. */
export async function noteAllMissing(
  { _id: source, dataModelName }: Job,
  community: Community,
): Promise<readonly string[]> {
  const model = MODELS[dataModelName];
  if (!model) return [];
  const context = new ImportContext({ ...model, community, source, sheet: new Sheet(true) });
  return noteMissing(await compareWithLast(context, true), context);
}

/** For whom and for what a feed has no row any more, by their names, until they are gone here too or it has them again. */
export function findMissing({
  _id: source,
  communityId,
  dataModelName,
}: ImportJob & Readonly<{ _id: string }>) {
  const { kind, collectionName } = MODELS[dataModelName] ?? {};
  const notes = kind ? lastImports.find({ communityId, kind, source, isMissing: true }).fetch() : [];
  return uniq(notes.map(({ recordId }) => recordId)).flatMap((_id) => {
    const record = collectionName && getCollection(collectionName).findOne({ _id, removedAt: null });
    return record ? describeRecord(record) : [];
  });
}

import { lastImports } from "korvessa-collections/collections/data-import/last-imports";
import type { ImportContext } from "korvessa-importer/server/import/context";
import { findLeft } from "korvessa-importer/server/import/last-import";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { othersTurn } from "korvessa-platform/turns";
import { textOf } from "korvessa-utilities/common/operation";
import { chunk } from "korvessa-vendor/lodash";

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

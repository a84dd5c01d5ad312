import { type LastImport, lastImports } from "korvessa-collections/collections/data-import/last-imports";
import type { ImportContext, Kind } from "korvessa-importer/server/import/context";
import { findTargets } from "korvessa-importer/server/import/fields";
import { keyOf } from "korvessa-importer/server/import/last-import";
import type { Row } from "korvessa-importer/server/import/row";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { Fields } from "korvessa-platform/ejson";
import { othersTurn } from "korvessa-platform/turns";
import { attempt } from "korvessa-vendor/lodash";

/** More than these are no longer a few changes, once they are also the larger part. */
const MANY = 20;

/** So many records are compared at a stretch. */
const AT_ONCE = 100;

const PEOPLE = "people.";

type Tally = { brought: number; going: number };

/** How much of what earlier files have brought for a record its row would take away, by column. */
function* lossesOf(
  { values, lists }: LastImport,
  row: Row | undefined,
  { people }: ImportContext,
): Iterable<readonly [column: string, brought: number, going: number]> {
  for (const field of Object.keys(values)) yield [field, 1, row?.emptied.includes(field) ? 1 : 0];
  const named = new Set(Object.values(row?.people ?? {}).flat());
  // Somebody may be named in another way than before.
  let found: ReadonlySet<string> | undefined;
  const isNamed = (name: string, id: string): boolean =>
    named.has(name) ||
    (found ??= new Set([...named].flatMap((other) => people.find(other)?.id ?? []))).has(id);
  for (const [list, entries] of Object.entries(lists)) {
    const brought = entries.filter(([, , isBrought]) => isBrought);
    if (list.startsWith(PEOPLE)) {
      const isTold = row && Object.hasOwn(row.people, list.slice(PEOPLE.length));
      const gone = isTold ? brought.filter(([name, id]) => !isNamed(name, id)) : [];
      yield [PEOPLE, brought.length, gone.length];
    } else {
      const now = row?.labels[list.replace("labels.", "")] ?? row?.lists[list];
      yield [list, brought.length, now ? brought.filter(([name]) => !now.includes(name)).length : 0];
    }
  }
}

const WHERE: Readonly<Record<Kind, string>> = {
  people: "the event",
  sessions: "their sessions",
  "private meetings": "their meetings",
  organizations: "their booths",
};

function describeLoss(
  column: string,
  { brought, going }: Tally,
  { community, collectionName, kind }: ImportContext,
): string {
  const named = findTargets(community._id, collectionName).find(({ field }) => field === column)?.name;
  const loss =
    column === PEOPLE
      ? `take ${going} of ${brought} people off ${WHERE[kind]}`
      : `empty ${going} of ${brought} values of "${named ?? column}"`;
  return `It would ${loss}, as a list does that is not complete. If it is right, import it with --accept-losses.`;
}

/**
 * Throws where most of what earlier files have brought would go. Outside systems answer with empty lists when something is
 * wrong there, and files are cut in half.
 */
export async function refuseLosses(
  records: readonly Fields[],
  read: (record: Fields) => Row,
  context: ImportContext,
): Promise<void> {
  const { community, kind } = context;
  const scope = { communityId: community._id, kind };
  const rows = new Map<string, Row>();
  const tallies = new Map<string, Tally>();
  let last: string | undefined;
  for (;;) {
    const selector = last === undefined ? scope : { ...scope, key: { $gt: last } };
    const some = lastImports.find(selector, { sort: { key: 1 }, limit: AT_ONCE }).fetch();
    if (some.length === 0) break;
    if (rows.size === 0)
      for (const [index, record] of records.entries()) {
        const row = attempt(read, record);
        if (!(row instanceof Error)) rows.set(keyOf(row, context), row);
        if (index % AT_ONCE === 0) await othersTurn();
      }
    for (const known of some)
      for (const [column, brought, going] of lossesOf(known, rows.get(known.key), context)) {
        const tally = tallies.get(column) ?? { brought: 0, going: 0 };
        tallies.set(column, { brought: tally.brought + brought, going: tally.going + going });
      }
    last = some.at(-1)?.key;
    await othersTurn();
  }
  for (const [column, tally] of tallies)
    if (tally.going > MANY && tally.going > tally.brought / 2)
      throw new ImporterError("Too Much Would Go", describeLoss(column, tally, context));
}

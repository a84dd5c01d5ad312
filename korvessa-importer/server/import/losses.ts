import type { LastImport } from "korvessa-collections/collections/data-import/last-imports";
import type { ImportContext, Kind } from "korvessa-importer/server/import/context";
import { findTargets } from "korvessa-importer/server/import/fields";
import { type Memory, recall, rowsByKey, statementsOf } from "korvessa-importer/server/import/last-import";
import type { Row } from "korvessa-importer/server/import/row";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { Fields } from "korvessa-platform/ejson";

/** More than these are no longer a few changes, once they are also the larger part. */
const MANY = 20;

const PEOPLE = "people.";

type Tally = { brought: number; going: number };

/** How much of what earlier files have brought for a record its row would take away, by column. */
function* lossesOf(
  { recordId, values, lists }: LastImport,
  row: Row | undefined,
  context: ImportContext,
): Iterable<readonly [column: string, brought: number, going: number]> {
  let others: Memory["others"] | undefined;
  /** Whether no other list says the same. */
  const isOnlyHere = (isSame: (other: LastImport) => boolean): boolean =>
    !(others ??= recall({ _id: recordId }, context).others).some(isSame);
  for (const [field, [, here]] of Object.entries(values)) {
    const isGoing =
      row?.emptied.includes(field) &&
      isOnlyHere((other) => here !== undefined && other.values[field]?.[1] === here);
    yield [field, 1, isGoing ? 1 : 0];
  }
  const named = new Set(Object.values(row?.people ?? {}).flat());
  // Somebody may be named in another way than before.
  let found: ReadonlySet<string> | undefined;
  const isNamed = (name: string, id: string): boolean =>
    named.has(name) ||
    (found ??= new Set([...named].flatMap((other) => context.people.find(other)?.id ?? []))).has(id);
  for (const [list, entries] of Object.entries(lists)) {
    const brought = entries.filter(([, , isBrought]) => isBrought);
    const isPeople = list.startsWith(PEOPLE);
    const now =
      row?.people[list.slice(PEOPLE.length)] ?? row?.labels[list.replace("labels.", "")] ?? row?.lists[list];
    const gone = now
      ? brought.filter(
          ([name, id]) =>
            !(isPeople ? isNamed(name, id) : now.includes(name)) &&
            isOnlyHere((other) => other.lists[list]?.some(([, same]) => same === id) ?? false),
        )
      : [];
    yield [isPeople ? PEOPLE : list, brought.length, gone.length];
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
  const tallies = new Map<string, Tally>();
  let rows: ReadonlyMap<string, Row> | undefined;
  for await (const some of statementsOf(context.source, context)) {
    rows ??= await rowsByKey(records, read, context);
    for (const known of some)
      for (const [column, brought, going] of lossesOf(known, rows.get(known.key), context)) {
        const tally = tallies.get(column) ?? { brought: 0, going: 0 };
        tallies.set(column, { brought: tally.brought + brought, going: tally.going + going });
      }
  }
  for (const [column, tally] of tallies)
    if (tally.going > MANY && tally.going > tally.brought / 2)
      throw new ImporterError("Too Much Would Go", describeLoss(column, tally, context));
}

import type { Imported, Kind } from "korvessa-importer/server/import/context";
import { type Kind as FieldKind, OUTSIDE_ID, type Target } from "korvessa-importer/server/import/fields";
import { cellReader, hasColumn, textIn } from "korvessa-importer/server/import/cells";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { Fields } from "korvessa-platform/ejson";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { partition, uniq } from "korvessa-vendor/lodash";

const { MEETINGS, ORGANIZATIONS_PROFILES, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

/** By these together a record is found again where a row has no id. */
const NAMES: Readonly<Record<Imported, readonly string[]>> = {
  [PEOPLE_PROFILES]: ["email", "firstName", "lastName"],
  [MEETINGS]: ["name", "startsAt"],
  [ORGANIZATIONS_PROFILES]: ["name"],
};

/** Of these one column can name several. */
const LISTS: readonly FieldKind[] = ["list", "labels", "people"];

/** Several people can have one order. */
const ADVICE = ". Where several share an id, map another column to it, or none";

const refuse = (identity: string, outsideId: string): ImporterError =>
  new ImporterError(
    "Repeated Row",
    `An earlier row has ${identity} already, and says something else${outsideId ? ADVICE : ""}`,
  );

type Reading = Readonly<{
  mappings: Readonly<Fields>;
  targets: readonly Target[];
  collectionName: Imported;
  kind: Kind;
}>;

/** A row, and why it is refused, if it is. */
type Joined = Readonly<{ record: Fields; refusal?: ImporterError }>;

/** Rows that differ only in whom or what they name, and what they say besides. */
type Group = Readonly<{ told: string; rows: Fields[]; refusal?: ImporterError }>;

/** One row that names in these columns whom and what all of the rows name there. */
function joinRows(rows: readonly Fields[], columns: readonly string[]): Fields {
  const [first = {}, ...others] = rows;
  if (others.length === 0) return first;
  const named = columns.map((column) => {
    const texts = uniq(rows.map((row) => textIn(row, column)));
    return [column, texts.filter(Boolean).join(", ")];
  });
  return { ...first, ...Object.fromEntries(named) };
}

/**
 * Makes one row of those that are about the same record and differ only in whom or what they name: many tools write one for each
 * speaker of a session, and for each seat in it. Where two say different things, the later one is refused: it would take the place
 * of the other, and nobody would miss that.
 */
export function joinRepeatedRows(
  records: readonly Fields[],
  { mappings, targets, collectionName, kind }: Reading,
): readonly Joined[] {
  const isList = new Map(targets.map((target) => [target.field, LISTS.includes(target.kind)]));
  // A column that a file does not have says nothing.
  const read = Object.keys(mappings).filter(
    (column) => [mappings[column]].flat().some(Boolean) && hasColumn(records, column),
  );
  const [lists, columns] = partition(read, (column) =>
    [mappings[column]].flat().every((field) => isList.get(String(field))),
  );
  const readId = cellReader(mappings, OUTSIDE_ID[collectionName]);
  const others = NAMES[collectionName].map((field) => cellReader(mappings, field));
  const groups: Group[] = [];
  const earlier = new Map<string, Group>();
  for (const record of records) {
    const outsideId = readId(record);
    const names = others.map((readName) => readName(record));
    const identity = outsideId
      ? `the id ${outsideId}`
      : names
          .filter(Boolean)
          .map((name) => `"${name}"`)
          .join(", ");
    // Several private meetings can have one name, and begin at the same time.
    const canJoin = lists.length > 0 && Boolean(outsideId || (names[0] && kind !== "private meetings"));
    const told = JSON.stringify((canJoin ? columns : read).map((column) => textIn(record, column)));
    const before = earlier.get(identity);
    if (canJoin && before?.told === told) {
      before.rows.push(record);
      continue;
    }
    const saysElse = before !== undefined && before.told !== told;
    const group = { told, rows: [record], ...(saysElse && { refusal: refuse(identity, outsideId) }) };
    groups.push(group);
    if (identity && !before) earlier.set(identity, group);
  }
  return groups.map(({ rows, refusal }) => ({ record: joinRows(rows, lists), ...(refusal && { refusal }) }));
}

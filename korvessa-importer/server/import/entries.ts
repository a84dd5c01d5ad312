import { partSeats } from "korvessa-importer/server/import/called-off-seats";
import { cellReader } from "korvessa-importer/server/import/cells";
import { type Fate, fateOf } from "korvessa-importer/server/import/criteria";
import { findTargets } from "korvessa-importer/server/import/fields";
import type { Model } from "korvessa-importer/server/import/import-record";
import { PARENT } from "korvessa-importer/server/import/last-import";
import { joinRepeatedRows } from "korvessa-importer/server/import/repeated-rows";
import type { Run } from "korvessa-importer/server/import/whole-runs";
import type { Fields } from "korvessa-platform/ejson";
import { partition, sortBy } from "korvessa-vendor/lodash";

/** A record of a list, and what it is there for. */
export type Entry = Readonly<{
  record: Fields;
  fate: Fate;
  /** Why nothing comes of it: an earlier one is about the same, and says something else. */
  refusal?: Error;
  /** Of a session whose bookings were all called off: the columns that have named its guests. */
  seats?: readonly string[];
}>;

export type Entries = Readonly<{
  /** Whom and what the list names, in its order, and what is left out. */
  staying: readonly Entry[];
  /** What the list takes out, in the order in which that can go. */
  going: readonly Entry[];
}>;

/** Says of each record of a list what it is there for, by the settings of its run. */
export function entriesOf(
  records: readonly Fields[],
  { communityId, importSettings, fieldMappings }: Run,
  { collectionName, kind }: Model,
  isFile: boolean,
): Entries {
  const mappings = fieldMappings?.mappings ?? {};
  const fate = fateOf(importSettings);
  const [calledOff, others] = partition(records, (record) => fate(record) === "remove");
  const [valid, ignored] = partition(others, (record) => fate(record) === "import");
  const targets = findTargets(communityId, collectionName);
  // A feed of changes may name a record once for each of them.
  const rows = isFile
    ? joinRepeatedRows(valid, { mappings, targets, collectionName, kind })
    : valid.map((record) => ({ record }));
  const { removed, emptied } =
    isFile && kind === "sessions"
      ? partSeats(calledOff, valid, mappings)
      : { removed: calledOff, emptied: [] };
  const parentOf = cellReader(mappings, PARENT);
  return {
    staying: [
      ...[...rows, ...emptied].map((row) => ({ ...row, fate: "import" as const })),
      ...ignored.map((record) => ({ record, fate: "ignore" as const })),
    ],
    // Talks are called off by their own rows, before the session to which they belong.
    going: sortBy(removed, (record) => parentOf(record) === "").map((record) => ({ record, fate: "remove" })),
  };
}

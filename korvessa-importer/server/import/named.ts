import type { Row } from "korvessa-importer/server/import/row";
import type { Fields } from "korvessa-platform/ejson";
import { attempt, groupBy, once } from "korvessa-vendor/lodash";

/** Whom and what a list names now, by their ids, their addresses and their names. */
export type Named = Readonly<Record<"byId" | "byAddress" | "byName", (text: string) => readonly Row[]>> &
  Readonly<{
    /** Whether it names all whom it knows: a feed can name only those who have changed, and a file only those who are new. */
    isWhole: boolean;
  }>;

export const NOBODY: Named = { byId: () => [], byAddress: () => [], byName: () => [], isWhole: false };

type Reading = Readonly<{
  read: (record: Fields) => Row;
  idOf: (record: Fields) => string;
  addressOf: (record: Fields) => string;
  nameOf: (record: Fields) => string;
  /** A list of changes may name a record once for each of them: the last one counts. */
  isOfChanges: boolean;
  isWhole: boolean;
}>;

/** Reads the rows only where an id has passed on. */
export function namedIn(
  records: readonly Fields[],
  { read, idOf, addressOf, nameOf, isOfChanges, isWhole }: Reading,
): Named {
  const finder = (textOf: (record: Fields) => string, first = 0): Named["byId"] => {
    const all = once(() => new Map(Object.entries(groupBy(records, textOf))));
    return (text) =>
      (all().get(text) ?? []).slice(first).flatMap((record) => {
        const row = attempt(read, record);
        return row instanceof Error ? [] : row;
      });
  };
  return {
    byId: finder(idOf, isOfChanges ? -1 : 0),
    byAddress: finder(addressOf),
    byName: finder(nameOf),
    isWhole,
  };
}

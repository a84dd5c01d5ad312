import { type Fields, isFields } from "korvessa-platform/ejson";
import { fromCell } from "korvessa-utilities/common/csv";

/** What a header says besides the column's name: leave it out, keep its points, or read its cells as numbers or texts. */
const MARKS = /\*omit\*|\*flat\*|number#!|string#!/g;

type Column = Readonly<{
  name: string;
  isOmitted: boolean;
  isFlat: boolean;
  read: (cell: string) => unknown;
}>;

export type RecordReader = (cells: readonly string[]) => Fields;

const toNumber = (cell: string): unknown => (cell === "" || Number.isNaN(Number(cell)) ? cell : Number(cell));
const toText = (cell: string): string => cell;

const numbered = (index: number): string => `field${index + 1}`;

function readHeader(header: string, index: number): Column {
  const name = header.replace(MARKS, "").trim();
  return {
    name: name || numbered(index),
    isOmitted: header.includes("*omit*"),
    isFlat: header.includes("*flat*"),
    read: header.includes("number#!") ? toNumber : toText,
  };
}

/**
 * Where a column's values stand in a record: "a.b" inside of "a". A point that parts nothing belongs to the name ("Tel."),
 * and so does one after the name of another column, which would lose its values. No record gets a prototype from a file.
 */
function pathOf({ name, isFlat }: Column, index: number, names: ReadonlySet<string>): readonly string[] {
  const parts = name.split(".");
  if (parts.includes("__proto__")) return [numbered(index)];
  const isNested =
    !isFlat &&
    parts.every(Boolean) &&
    !parts.some((_, end) => end > 0 && names.has(parts.slice(0, end).join(".")));
  return isNested ? parts : [name];
}

/** Of several columns with one name the last that holds something counts. */
function put(record: Fields, [first = "", ...rest]: readonly string[], value: unknown): void {
  if (rest.length === 0) {
    if (value !== "" || !Object.hasOwn(record, first)) record[first] = value;
    return;
  }
  const present = Object.hasOwn(record, first) ? record[first] : undefined;
  const inner = isFields(present) ? present : {};
  record[first] = inner;
  put(inner, rest, value);
}

/** Makes records of rows, by the first row, which names the columns. */
export function readerFor(headers: readonly string[]): RecordReader {
  const columns = headers.map(readHeader);
  const names = new Set(columns.filter(({ isOmitted }) => !isOmitted).map(({ name }) => name));
  const paths = columns.map((column, index) => pathOf(column, index, names));
  return (cells) => {
    const record: Fields = {};
    for (const [index, cell] of cells.entries()) {
      const column = columns[index];
      if (column?.isOmitted) continue;
      const text = fromCell(cell.trim());
      put(record, paths[index] ?? [numbered(index)], column ? column.read(text) : text);
    }
    return record;
  };
}

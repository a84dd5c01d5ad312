/**
 * What repeated imports do, in plain arrays: the tests hold the real import against this. Of all that a file brings of a
 * record three things are known: what the last file has said, what this one says, and what stands here.
 */

/** A text, a time, a place, another record; "" is none. */
type Value = { here: string; before: string };

/** The people of a role, the staff of a booth, labels. */
type List = {
  here: string[];
  /** Whom the last file has named, by which name, and whether a file has brought them: others were there already. */
  before: readonly Readonly<{ name: string; is: string; isBrought: boolean }>[];
};

export type Entry = Readonly<{ values: Record<string, Value>; lists: Record<string, List> }>;

export type Kind = "people" | "sessions" | "booths";

/** All records by what they are, whatever ids and addresses they go by. */
export type Records = Record<Kind, Record<string, Entry>>;

/** What a file says of a record. A column that it does not have is missing here, too. */
export type Row = Readonly<{
  is: string;
  isCancelled: boolean;
  values: Readonly<Record<string, string>>;
  lists: Readonly<Record<string, readonly string[]>>;
}>;

export function bringValue(value: Value, now: string): void {
  if (now === value.before) return;
  // An emptied cell clears what a file has brought, and not what was changed here since.
  if (now !== "" || value.here === value.before) value.here = now;
  value.before = now;
}

export function bringList(list: List, now: readonly Readonly<{ name: string; is: string }>[]): void {
  const isNamed = (one: string): boolean => now.some(({ is }) => is === one);
  const wasNamed = (one: string): boolean => list.before.some(({ is }) => is === one);
  const brought = list.before.flatMap(({ is, isBrought }) => (isBrought ? is : []));
  const gone = brought.filter((one) => !isNamed(one));
  const came = now.flatMap(({ is }) => (wasNamed(is) || list.here.includes(is) ? [] : is));
  list.here = [...new Set([...list.here, ...came])].filter((one) => !gone.includes(one));
  list.before = now.map((one) => ({ ...one, isBrought: [...brought, ...came].includes(one.is) }));
}

/** Takes a record out, and all that is known of it elsewhere: when it comes back it is news. */
export function takeOut(
  records: Records,
  kind: Kind,
  gone: string,
  isKept: (is: string) => boolean = () => false,
): void {
  delete records[kind][gone];
  for (const { lists } of Object.values({ ...records.sessions, ...records.booths }))
    for (const list of kind === "people" ? Object.values(lists) : []) {
      list.here = list.here.filter((one) => one !== gone);
      list.before = list.before.filter(({ is }) => is !== gone);
    }
  for (const [is, { values }] of Object.entries(records.sessions)) {
    const { parent } = values;
    if (parent?.before === gone) parent.before = "";
    if (parent?.here !== gone) continue;
    parent.here = "";
    // The talks of a session go with it, but for those that the file keeps.
    if (!isKept(is)) takeOut(records, "sessions", is, isKept);
  }
}

/**
 * A file is one statement: what stays is decided first, then it is brought, and at last goes what no row keeps. `find`
 * answers who goes by a name at this moment.
 */
export function importFile(
  records: Records,
  kind: Kind,
  rows: readonly Row[],
  find: (name: string) => string | undefined,
): void {
  const isKept = (one: string): boolean => rows.some(({ is, isCancelled }) => is === one && !isCancelled);
  const seen = new Set<string>();
  // Of two valid rows of one record the second is refused.
  const valid = rows.filter(({ is, isCancelled }) => !isCancelled && !seen.has(is) && seen.add(is));
  const going = rows.flatMap(({ is }) => (isKept(is) ? [] : is));
  for (const { is } of valid) records[kind][is] ??= { values: {}, lists: {} };
  for (const { is, values, lists } of valid) {
    const entry = records[kind][is];
    if (!entry) continue;
    for (const [name, now] of Object.entries(values)) {
      // A session keeps its old parent until the new one is there.
      const isThere = name !== "parent" || !now || (records.sessions[now] && !going.includes(now));
      if (isThere) bringValue((entry.values[name] ??= { here: "", before: "" }), now);
    }
    // A name that the last file had goes on meaning the same person, whatever they call themselves now.
    const before = Object.values(entry.lists).flatMap((list) => list.before);
    for (const [column, names] of Object.entries(lists)) {
      const now = names.flatMap((name) => {
        const is = before.find((one) => one.name === name)?.is ?? find(name);
        return is ? { name, is } : [];
      });
      bringList((entry.lists[column] ??= { here: [], before: [] }), now);
    }
  }
  for (const is of going) takeOut(records, kind, is, isKept);
}

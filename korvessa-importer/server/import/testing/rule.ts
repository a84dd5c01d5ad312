/**
 * What repeated imports do, in plain arrays: the tests hold the real import against this. Of all that a file brings of a
 * record three things are known: what the last file has said, what this one says, and what stands here. Several files may
 * tell of the same records, each again and again: what each has said before is known by its name.
 */

/** A text, a time, a place, another record; "" is none. */
type Value = { here: string; before: Record<string, string> };

/** Whom a file has named, by which name, and whether a file has brought them: others were there already. */
type Named = Readonly<{ name: string; is: string; isBrought: boolean }>;

/** The people of a role, the staff of a booth, labels. */
type List = { here: string[]; before: Record<string, readonly Named[]> };

export type Entry = Readonly<{
  /** The files that have told of it. */
  files: Set<string>;
  values: Record<string, Value>;
  lists: Record<string, List>;
}>;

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

export function bringValue(value: Value, file: string, now: string): void {
  const { [file]: before = "", ...others } = value.before;
  if (now === before) return;
  const isAsBrought = before !== "" && value.here === before;
  const isSaidElsewhere = (said: string): boolean => Object.values(others).includes(said);
  value.before[file] = now;
  // What another file has said already is no news, but for what takes the place of this one's own.
  if (now !== "" && (isAsBrought || !isSaidElsewhere(now))) value.here = now;
  // An emptied cell clears what this file has brought, and not what was changed here since.
  if (now === "" && isAsBrought && !isSaidElsewhere(before)) {
    value.here = "";
    // What the others say instead they may bring again.
    value.before = {};
  }
}

export function bringList(
  list: List,
  file: string,
  now: readonly Readonly<{ name: string; is: string }>[],
): void {
  const { [file]: before = [], ...others } = list.before;
  const elsewhere = Object.values(others).flat();
  const isIn = (some: readonly Readonly<{ is: string }>[], one: string): boolean =>
    some.some(({ is }) => is === one);
  // Whoever is new comes; whom a file has brought goes as soon as none names them.
  const came = now.flatMap(({ is }) =>
    isIn([...before, ...elsewhere], is) || list.here.includes(is) ? [] : is,
  );
  const gone = before.flatMap(({ is, isBrought }) =>
    isBrought && !isIn([...now, ...elsewhere], is) ? is : [],
  );
  list.here = [...new Set([...list.here, ...came])].filter((one) => !gone.includes(one));
  const brought = [...before, ...elsewhere].flatMap(({ is, isBrought }) => (isBrought ? is : []));
  list.before[file] = now.map((one) => ({ ...one, isBrought: [...brought, ...came].includes(one.is) }));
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
      for (const file of Object.keys(list.before))
        list.before[file] = (list.before[file] ?? []).filter(({ is }) => is !== gone);
    }
  for (const [is, { values }] of Object.entries(records.sessions)) {
    const { parent } = values;
    for (const file of Object.keys(parent?.before ?? {}))
      if (parent?.before[file] === gone) parent.before[file] = "";
    if (parent?.here !== gone) continue;
    parent.here = "";
    // The talks of a session go with it, but for those that the file keeps or another one has.
    if (!isKept(is)) takeOut(records, "sessions", is, isKept);
  }
}

/**
 * Of what is not there: what a file calls off, and what it has said of that which another one has called off. `last` has
 * what it has said the last time.
 */
export type Gone = {
  off: Set<string>;
  said: Map<string, Row["values"]>;
  last: ReadonlyMap<string, Row["values"]>;
};

/** What a file has said of a record, but for its parent, which comes and goes by itself. */
const saidBy = (file: string, entry: Entry | undefined): Row["values"] =>
  Object.fromEntries(
    Object.entries(entry?.values ?? {}).flatMap(([name, { before }]) =>
      before[file] && name !== "parent" ? [[name, before[file]]] : [],
    ),
  );

/**
 * A file is one statement: what stays is decided first, then it is brought, and at last goes what no row keeps. `find`
 * answers who goes by a name at this moment. What a file calls off goes, whichever other has it; once it has said so it says
 * nothing new, and whatever has come again stays. Nor does an old row bring back what another file has called off. `gone`
 * has that by the names of the files.
 */
export function importFile(
  records: Records,
  kind: Kind,
  file: string,
  rows: readonly Row[],
  find: (name: string) => string | undefined,
  gone: Record<string, Gone>,
): void {
  const goneOf = (name: string): Gone =>
    (gone[name] ??= { off: new Set(), said: new Map(), last: new Map() });
  const { off, said } = goneOf(file);
  const isKept = (one: string): boolean => rows.some(({ is, isCancelled }) => is === one && !isCancelled);
  const going = rows.flatMap(({ is }) => (isKept(is) ? [] : is));
  // What a file no longer names is news when it does so again.
  for (const is of said.keys()) if (!isKept(is)) said.delete(is);
  for (const is of off) if (rows.length === going.length && !going.includes(is)) off.delete(is);
  const isOld = ({ is, values }: Row): boolean =>
    !records[kind][is] &&
    said.has(is) &&
    Object.entries(said.get(is) ?? {}).every(([name, before]) => (values[name] ?? before) === before);
  const seen = new Set<string>();
  // Of two valid rows of one record the second is refused.
  const valid = rows.filter(
    (row) => !row.isCancelled && !seen.has(row.is) && seen.add(row.is) && !isOld(row),
  );
  for (const { is } of valid) {
    (records[kind][is] ??= { files: new Set(), values: {}, lists: {} }).files.add(file);
    off.delete(is);
    said.delete(is);
  }
  for (const { is, values, lists } of valid) {
    const entry = records[kind][is];
    if (!entry) continue;
    for (const [name, now] of Object.entries(values)) {
      // A session keeps its old parent until the new one is there.
      const isThere = name !== "parent" || !now || (records.sessions[now] && !going.includes(now));
      if (isThere) bringValue((entry.values[name] ??= { here: "", before: {} }), file, now);
    }
    // A name that a file had goes on meaning the same person, whatever they call themselves now.
    const before = Object.values(entry.lists).flatMap((list) => Object.values(list.before).flat());
    for (const [column, names] of Object.entries(lists)) {
      const now = names.flatMap((name) => {
        const is = before.find((one) => one.name === name)?.is ?? find(name);
        return is ? { name, is } : [];
      });
      bringList((entry.lists[column] ??= { here: [], before: {} }), file, now);
    }
  }
  goneOf(file).last = new Map([...seen].map((is) => [is, said.get(is) ?? saidBy(file, records[kind][is])]));
  const isToldElsewhere = (is: string): boolean =>
    [...(records[kind][is]?.files ?? [])].some((other) => other !== file);
  const isTalkKept = (talk: string): boolean => isKept(talk) || isToldElsewhere(talk);
  for (const is of going) {
    const entry = records[kind][is];
    const isBack = entry?.files.has(file)
      ? off.has(is) && isToldElsewhere(is)
      : Object.values(gone).some((others) => others.off.has(is));
    off.add(is);
    if (entry && isBack) continue;
    // Also what was taken out here before.
    for (const [other, { said, last }] of Object.entries(gone)) {
      const before = entry?.files.has(other) ? saidBy(other, entry) : last.get(is);
      if (other !== file && last.has(is) && before) said.set(is, before);
    }
    if (entry) takeOut(records, kind, is, isTalkKept);
  }
}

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
 * A file is one statement: what stays is decided first, then it is brought, and at last goes what no row keeps. `find`
 * answers who goes by a name at this moment. What a file has called off it does not call off again, once another has
 * brought it since; nor what another has named since this one came the last time. `listed` has what each has named, in the
 * order in which they came.
 */
export function importFile(
  records: Records,
  kind: Kind,
  file: string,
  rows: readonly Row[],
  find: (name: string) => string | undefined,
  calledOff: Set<string>,
  listed: Map<string, ReadonlySet<string>>,
): void {
  const isKept = (one: string): boolean => rows.some(({ is, isCancelled }) => is === one && !isCancelled);
  const hasBrought = Object.values(records[kind]).some(({ files }) => files.has(file));
  const seen = new Set<string>();
  // Of two valid rows of one record the second is refused.
  const valid = rows.filter(({ is, isCancelled }) => !isCancelled && !seen.has(is) && seen.add(is));
  const going = rows.flatMap(({ is }) => (isKept(is) ? [] : is));
  for (const { is } of valid) {
    (records[kind][is] ??= { files: new Set(), values: {}, lists: {} }).files.add(file);
    calledOff.delete(`${file} ${is}`);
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
  const isToldElsewhere = (is: string): boolean =>
    [...(records[kind][is]?.files ?? [])].some((other) => other !== file);
  const isTalkKept = (talk: string): boolean => isKept(talk) || isToldElsewhere(talk);
  const since = listed.has(file) ? [...listed.values()].slice([...listed.keys()].indexOf(file) + 1) : [];
  listed.delete(file);
  listed.set(file, seen);
  for (const is of going) {
    // A list that has never held anything but cancellations is to take them out each time.
    const isBack = calledOff.has(`${file} ${is}`) && isToldElsewhere(is);
    calledOff.add(`${file} ${is}`);
    if ((valid.length > 0 || hasBrought) && (isBack || since.some((others) => others.has(is)))) continue;
    takeOut(records, kind, is, isTalkKept);
  }
}

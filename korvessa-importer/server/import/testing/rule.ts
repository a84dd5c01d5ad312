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
  /** Whoever comes back is another one than before. */
  number: number;
  values: Record<string, Value>;
  lists: Record<string, List>;
  /** The files that have called it off: what they have said holds nothing any more. */
  off: Set<string>;
}>;

export type Kind = "people" | "sessions" | "booths";

/** All records by what they are, whatever ids and addresses they go by. */
export type Records = Record<Kind, Record<string, Entry>>;

/** What a file says of a record. A column that it does not have is missing here, too. */
export type Row = Readonly<{
  is: string;
  /** By this the file knows it. Who registers anew has another one. */
  id: string;
  isCancelled: boolean;
  values: Readonly<Record<string, string>>;
  lists: Readonly<Record<string, readonly string[]>>;
}>;

const without = <Said>(before: Record<string, Said>, files: ReadonlySet<string>): Record<string, Said> =>
  Object.fromEntries(Object.entries(before).filter(([file]) => !files.has(file)));

export function bringValue(value: Value, file: string, now: string, off: ReadonlySet<string>): void {
  const { [file]: before = "", ...others } = without(value.before, off);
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
  off: ReadonlySet<string>,
): void {
  const { [file]: before = [], ...others } = without(list.before, off);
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

/** What a file has said by an id the last time: of whom, by which name, and whether it has called them off. */
type Note = Readonly<{ is: string; number: number; name: string; isOff: boolean }>;

/** By the names of the files. */
export type Notes = Record<string, Map<string, Note>>;

/** Whether a note is about what is there now. */
export const isHere = (records: Records, kind: Kind, { is, number }: Note): boolean =>
  records[kind][is]?.number === number;

/** What becomes of the talks of a session that a file calls off. */
type Talks = Readonly<{
  isKept: (talk: string, above: string) => boolean;
  hasGone: (is: string, above: string) => void;
}>;

/** Takes a record out, also from the lists of others: when it comes back it is news there. */
export function takeOut(records: Records, kind: Kind, gone: string, talks?: Talks, above = ""): void {
  talks?.hasGone(gone, above);
  delete records[kind][gone];
  for (const { lists } of Object.values({ ...records.sessions, ...records.booths }))
    for (const list of kind === "people" ? Object.values(lists) : []) {
      list.here = list.here.filter((one) => one !== gone);
      for (const file of Object.keys(list.before))
        list.before[file] = (list.before[file] ?? []).filter(({ is }) => is !== gone);
    }
  for (const [is, { values }] of Object.entries(records.sessions)) {
    const { parent } = values;
    if (parent?.here === gone) {
      parent.here = "";
      // The talks of a session go with it, but for those that a list has elsewhere.
      if (!talks?.isKept(is, gone)) takeOut(records, "sessions", is, talks, gone);
    }
    for (const file of Object.keys(parent?.before ?? {}))
      if (parent?.before[file] === gone) parent.before[file] = "";
  }
}

/** Whether somebody has a part on stage or at a booth. */
const hasPart = ({ sessions, booths }: Records, is: string): boolean =>
  [...Object.values(sessions), ...Object.values(booths)].some(({ lists }) =>
    Object.entries(lists).some(([name, { here }]) => name !== "attendee" && here.includes(is)),
  );

let count = 0;

/**
 * A file is one statement: what stays is brought, and then goes what it calls off, unless it has the same by another id, or
 * others count on somebody. Whatever was taken out stays out while a file says it as before; once it has called it off, it is
 * news. `find` answers who goes by a name at this moment.
 */
export function importFile(
  records: Records,
  kind: Kind,
  file: string,
  rows: readonly Row[],
  find: (name: string) => string | undefined,
  all: Notes,
): void {
  const notes = (all[file] ??= new Map());
  const nameIn = ({ values }: Row): string => values["firstName"] ?? values["name"] ?? "";
  const validIds = new Set(rows.flatMap(({ id, isCancelled }) => (isCancelled ? [] : id)));
  const going = rows.filter(({ id, isCancelled }) => isCancelled && !validIds.has(id));
  const isCalledOff = (is: string): boolean =>
    going.some((row) => row.is === is) ||
    (!records.sessions[is] &&
      !rows.some((row) => row.is === is) &&
      Object.values(all).some((some) => [...some.values()].some((note) => note.is === is && note.isOff)));
  const isOut = (row: Row): boolean => {
    const note = notes.get(row.id);
    if (records[kind][row.is]) return false;
    const { parent } = row.values;
    if (kind === "sessions" && parent && isCalledOff(parent)) return true;
    return note !== undefined && !note.isOff && note.name === nameIn(row);
  };
  const seen = new Set<string>();
  // Of two valid rows of one record the second is refused.
  const valid = rows.filter(
    (row) => !row.isCancelled && !seen.has(row.is) && seen.add(row.is) && !isOut(row),
  );
  for (const row of valid) {
    const { is, id } = row;
    const { number, off } = (records[kind][is] ??= {
      number: ++count,
      values: {},
      lists: {},
      off: new Set<string>(),
    });
    // What was called off and is valid again is news.
    const entry = records[kind][is];
    for (const { before } of off.delete(file)
      ? [...Object.values(entry?.values ?? {}), ...Object.values(entry?.lists ?? {})]
      : [])
      delete before[file];
    // An id that the file has no longer is followed by this one.
    for (const [other, note] of notes)
      if (note.is === is && !note.isOff && !validIds.has(other)) notes.delete(other);
    notes.set(id, { is, number, name: nameIn(row), isOff: false });
  }
  for (const { is, values, lists } of valid) {
    const entry = records[kind][is];
    if (!entry) continue;
    for (const [name, now] of Object.entries(values)) {
      // A session keeps its old parent until the new one is there.
      const isThere =
        name !== "parent" || !now || (records.sessions[now] && !going.some((row) => row.is === now));
      if (isThere) bringValue((entry.values[name] ??= { here: "", before: {} }), file, now, entry.off);
    }
    // An address that a file had goes on meaning the same person, whatever they call themselves now.
    const before = Object.values(entry.lists).flatMap((list) => Object.values(list.before).flat());
    for (const [column, names] of Object.entries(lists)) {
      const now = names.flatMap((name) => {
        const is = before.find((one) => one.name === name)?.is ?? find(name);
        return is ? { name, is } : [];
      });
      bringList((entry.lists[column] ??= { here: [], before: {} }), file, now, entry.off);
    }
  }
  const isNamed = (is: string, isOther: (id: string, name: string) => boolean): boolean =>
    Object.entries(all).some(([name, some]) =>
      [...some].some(
        ([id, note]) => note.is === is && !note.isOff && isHere(records, kind, note) && isOther(id, name),
      ),
    );
  /** Whether a file still has a talk in a session. */
  const isPart = (talk: string, above: string, name: string): boolean => {
    const now = name === file ? valid.find(({ is }) => is === talk)?.values["parent"] : undefined;
    const before = records.sessions[talk]?.values["parent"]?.before[name];
    return before === above && (now === undefined || now === above);
  };
  /** Talks go on where this file names them now, or another one has them, and none in that session. */
  const isKept = (talk: string, above: string): boolean => {
    const isListed = (id: string, name: string): boolean => name !== file || validIds.has(id);
    return (
      isNamed(talk, isListed) && !isNamed(talk, (id, name) => isListed(id, name) && isPart(talk, above, name))
    );
  };
  const hasGone = (is: string, above: string): void => {
    for (const [name, some] of Object.entries(all))
      for (const [id, note] of some)
        if (note.is === is && (name === file || (above && isPart(is, above, name))))
          some.set(id, { ...note, isOff: true });
  };
  for (const row of going) {
    const { is, id } = row;
    const note = notes.get(id);
    const number = records[kind][is]?.number ?? 0;
    notes.set(id, { ...(note ?? { is, number, name: nameIn(row) }), isOff: true });
    if (!number || (note && note.number !== number)) continue;
    const stays = isNamed(is, (other, name) => name === file && other !== id);
    if (stays) continue;
    records[kind][is]?.off.add(file);
    if (kind === "people" && hasPart(records, is)) continue;
    takeOut(records, kind, is, { isKept, hasGone });
  }
}

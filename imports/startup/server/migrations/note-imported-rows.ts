import { addressWord, idKey, lastImports } from "korvessa-collections/collections/data-import/last-imports";
import { digest } from "korvessa-importer/server/import/digest";
import { held } from "korvessa-importer/server/import/last-import";
import { namesHere, nameWord } from "korvessa-importer/server/import/words";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import { eachInBatches } from "korvessa-platform/store/batches";
import type { Migration } from "korvessa-platform/store/migrations";
import { textOf, textsIn } from "korvessa-utilities/common/operation";
import { isEmpty, omit, pick, pickBy } from "korvessa-vendor/lodash";

/** What lists had called off, themselves or another one, stood in notes of these kinds. */
const OFF = " called off";
const OFF_ELSEWHERE = " called off elsewhere";

/** Stood before the further ids of somebody among the names. */
const FURTHER = "+";

const COLLECTIONS = {
  people: "people-profiles",
  sessions: "meetings",
  "private meetings": "meetings",
  organizations: "organizations-profiles",
} as const;
const isKind = (kind: unknown): kind is keyof typeof COLLECTIONS =>
  Object.keys(COLLECTIONS).includes(String(kind));

const NAMES = ["name", "firstName", "lastName"];

/** The name by which a list has called somebody or something, where that is called so here still. */
function findName({ kind, recordId, values }: Omit<Document, "_id">): readonly string[] {
  const [record] = isKind(kind)
    ? getCollection(COLLECTIONS[kind]).table.find({ selector: { _id: String(recordId) }, limit: 1 })
    : [];
  const said = pickBy(pick(Object(values), NAMES), (each) => Array.isArray(each));
  const isAsBrought = Object.entries(said).every(([name, [, here]]) => here === held(record, name));
  return record && !isEmpty(said) && isAsBrought
    ? [nameWord(namesHere(pick(record, Object.keys(said))))]
    : [];
}

/** The notes that one of before becomes. */
function renewed({ _id, names: given, digests, ...note }: Document): readonly Document[] {
  const [kind = "", source, key = ""] = ["kind", "source", "key"].map((name) => textOf(note, name));
  // What was older than lists, and former owners of ids: both are found anew.
  if (digests !== undefined || !source) return [];
  const names = textsIn(given);
  const nothing = { values: {}, lists: {}, words: [] };
  if (kind.endsWith(OFF_ELSEWHERE))
    return [{ ...note, ...nothing, _id, kind: kind.slice(0, -OFF_ELSEWHERE.length) }];
  if (kind.endsWith(OFF)) {
    const [recordId = ""] = names;
    return [{ ...note, ...nothing, _id, kind: kind.slice(0, -OFF.length), recordId, isOff: true }];
  }
  const words = names.filter((name) => /^[^#+].*@/.test(name)).slice(-1);
  const further = names.filter((name) => name.startsWith(FURTHER));
  return [
    {
      ...note,
      _id,
      key: key.startsWith(idKey("")) ? key : digest(key),
      words: [...words.map(addressWord), ...findName(note)],
    },
    ...further.map((name) => ({
      ...omit(note, "coming"),
      ...nothing,
      _id: `${_id}${name}`,
      key: idKey(name.slice(FURTHER.length)),
    })),
  ];
}

/** A list has a note for each of its rows, by the row's own id, address or name, and keeps no address in plain text. */
export const noteImportedRows: Migration = {
  number: 28,
  name: "keep a note for each row of an imported list",
  run: (store) =>
    eachInBatches(store, "last-imports", { words: { $exists: false } }, (note) => {
      lastImports.table.remove({ _id: note._id });
      for (const next of renewed(note)) lastImports.table.insert(next);
    }),
};

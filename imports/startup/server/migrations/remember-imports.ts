import {
  type Entry,
  lastImports,
  type Said,
} from "korvessa-collections/collections/data-import/last-imports";
import { ImportContext } from "korvessa-importer/server/import/context";
import { storedNameOf, STAFF } from "korvessa-importer/server/import/fields";
import { FILE_LISTS } from "korvessa-importer/server/import/files";
import { MODELS } from "korvessa-importer/server/import/import-record";
import {
  digest,
  digestValues,
  held,
  keyOf,
  PARENT,
  recall,
  remember,
} from "korvessa-importer/server/import/last-import";
import { textsAfter } from "korvessa-importer/server/import/lists";
import { findSessionByOutsideId, nameIn } from "korvessa-importer/server/import/references";
import type { Row } from "korvessa-importer/server/import/row";
import { readerOf } from "korvessa-importer/server/import/row-work";
import { guessSource } from "korvessa-importer/server/import/sources";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import { eachInBatches } from "korvessa-platform/store/batches";
import type { Migration } from "korvessa-platform/store/migrations";
import { memberOf, membersOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { attempt, mapValues, omit, pick, pickBy } from "korvessa-vendor/lodash";

const { COMMUNITIES, IMPORT_JOBS, IMPORT_RUN_LOGS, IMPORT_RUNS, MEETINGS_MEMBERSHIPS, MEETINGS_ROLES } =
  COLLECTIONS_NAMES;
const { FILES, LABELS, ORGANIZATIONS_MEMBERSHIPS } = COLLECTIONS_NAMES;

type Log = Readonly<{ row: Row; written: unknown; record: Document; ranAt: Date }>;

/** What stands here for a value that a row has said. */
function heldAfter(
  name: string,
  { row, written, record }: Log,
  before: Said | undefined,
): string | undefined {
  const stored = storedNameOf(name);
  const value = memberOf(written, stored);
  if (value !== undefined) return digest(value);
  if (before?.[0] === digestValues(row)[name]) return before?.[1];
  return held(record, name) === digest(row.fields[name]) ? held(record, name) : undefined;
}

/** Those who are in a list here, and when they came. */
function presentIn(
  list: string,
  { _id, ...record }: Document,
  communityId: string,
): ReadonlyMap<unknown, Date> {
  const { organizationId } = record;
  const key = list.slice("people.".length);
  const found =
    key === STAFF
      ? getCollection(ORGANIZATIONS_MEMBERSHIPS).table.find({ selector: { communityId, organizationId } })
      : getCollection(MEETINGS_MEMBERSHIPS).table.find({
          selector: {
            communityId,
            meetingId: _id,
            rolesIds: getCollection(MEETINGS_ROLES).findOne({ communityId, key })?._id ?? "",
          },
        });
  return new Map(
    found.map(({ personId, createdAt }) => [personId, createdAt instanceof Date ? createdAt : new Date(0)]),
  );
}

/** The people of a list. Those who came before its file had come by themselves. */
function peopleIn(
  list: string,
  names: readonly string[],
  before: readonly Entry[],
  { record, ranAt }: Log,
  { kind, community, people }: ImportContext,
): readonly Entry[] {
  const present = presentIn(list, record, community._id);
  // Speakers were the file's, and so they went with it. Nobody else was ever taken off.
  const isOnStage = kind === "sessions" && list !== "people.attendee";
  const now = names.flatMap((name): Entry[] => {
    const member = people.find(name);
    const since = member && present.get(member.personId);
    if (!member || (!since && !isOnStage)) return [];
    const known = before.find(([, id]) => id === member.id)?.[2];
    return [[name, member.id, known || (since !== undefined && (isOnStage || since >= ranAt))]];
  });
  const others = before.filter(([, id]) => !now.some(([, other]) => other === id));
  return isOnStage && names.length > 0 ? now : [...now, ...others];
}

/** The files of a session that a row names. One that is not there any more was taken off here. */
function filesIn(urls: readonly string[], record: Document): readonly Entry[] {
  const selector = { _id: { $in: [...membersOf(record, "filesIds")] } };
  const ids = new Map(
    getCollection(FILES)
      .table.find({ selector })
      .map(({ _id, url }) => [url, _id]),
  );
  return urls.map((url) => [url, ids.get(url) ?? "", true]);
}

function replay(log: Log, context: ImportContext): void {
  const { row, record } = log;
  const { collectionName, community } = context;
  const { _id: communityId } = community;
  const before = recall(record, context);
  const values = mapValues(digestValues(row), (said, name): Said => {
    const here = heldAfter(name, log, before.values[name]);
    return here === undefined ? [said] : [said, here];
  });
  const parent = findSessionByOutsideId(nameIn(row, PARENT), context);
  // An emptied cell has changed nothing until now.
  const told = pickBy(row.lists, ({ length }) => length > 0);
  const lists: Record<string, readonly Entry[]> = {
    ...textsAfter(omit(told, FILE_LISTS), undefined, recall(undefined, context), context).lists,
    ...mapValues(pick(told, FILE_LISTS), (urls) => filesIn(urls, record)),
    ...(parent && { [PARENT]: [[nameIn(row, PARENT) ?? "", parent._id, true] as const] }),
  };
  for (const [key, names] of Object.entries(row.people)) {
    const list = `people.${key}`;
    lists[list] = peopleIn(list, names, before.lists[list] ?? [], log, context);
  }
  const labelsIds = new Set(membersOf(record, "labelsIds"));
  for (const [labelSetId, names] of Object.entries(row.labels))
    if (names.length > 0)
      lists[`labels.${labelSetId}`] = names.flatMap((name): Entry[] => {
        const label = { name, communityId, collectionName, labelSetId };
        const id = getCollection(LABELS).findOne(label)?._id;
        return id ? [[name, id, labelsIds.has(id)]] : [];
      });
  const memory = { key: keyOf(row, context), values: { ...before.values, ...values } };
  remember(record._id, { ...memory, lists: { ...before.lists, ...lists } }, before, context);
}

/** What references were told as digests says nobody's name. */
const REFERENCES = /^(labels|people)\.|^parentExternalId$/;

/** It kept digests alone, by which nobody could tell who had come with a file. */
export const digestImports: Migration = {
  number: 9,
  name: "remember what the last imports have brought",
  run: () => undefined,
};

/**
 * What the last imports have said and brought is told by the logs of their runs. Nobody is taken for brought of whom these
 * do not know it.
 */
export const rememberImports: Migration = {
  number: 18,
  name: "remember whom and what the last imports have brought",
  run: async (store) => {
    const old = { digests: { $exists: true } };
    await eachInBatches(store, "last-imports", old, ({ _id, communityId, digests }) => {
      const known = Object.entries(Object(digests)).filter(([name]) => !REFERENCES.test(name));
      const values = Object.fromEntries(known.map(([name, said]) => [name, [String(said)] as const]));
      lastImports.remove(_id);
      const unknown = { source: "", kind: "", key: "" };
      lastImports.insert({ recordId: _id, communityId: String(communityId), ...unknown, values, lists: {} });
    });
    const fields = { dataFeedJsonContent: 0 } as const;
    const runs = getCollection(IMPORT_RUNS).find({}, { sort: { ranAt: 1 }, fields });
    for (const run of runs.fetch()) {
      const { _id: importRunId, communityId, ranAt = new Date(0) } = run;
      const community = getCollection(COMMUNITIES).findOne(communityId);
      const job = getCollection(IMPORT_JOBS).findOne(run.importJobId);
      const model = MODELS[job?.dataModelName ?? ""];
      // What the columns have filled may be gone.
      const read = community && model && attempt(readerOf, run, community, model.collectionName);
      if (!job || !read || read instanceof Error) continue;
      const context = new ImportContext({ ...model, community, source: guessSource(job) });
      const brought = { importRunId, communityId, errored: false, removed: false };
      await eachInBatches(store, IMPORT_RUN_LOGS, brought, ({ linkToEntity, inputRowRaw, persistRow }) => {
        const selector = { _id: String(linkToEntity) };
        const [record] = getCollection(model.collectionName).table.find({ selector, limit: 1 });
        const row = record && attempt(() => read(JSON.parse(String(inputRowRaw))));
        if (row && !(row instanceof Error))
          replay({ row, written: persistRow, record, ranAt: ranAt ?? new Date(0) }, context);
      });
    }
  },
};

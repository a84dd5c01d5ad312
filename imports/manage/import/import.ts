import { describeAdministrators } from "imports/manage/administrators";
import { openStoredData } from "imports/manage/data";
import { findEvent } from "imports/manage/find-event";
import { watchPlans } from "imports/manage/floor-plan";
import { handOut } from "imports/manage/import/hand-out";
import {
  type Hint,
  hint,
  hintAtCalledOff,
  hintAtColumns,
  hintAtIds,
  hintAtLetters,
  hintAtPictures,
  hintAtRooms,
  hintAtStrangers,
  tellNews,
} from "imports/manage/import/hints";
import { type ModelName, MODELS } from "imports/manage/import/models";
import { hintAtStrangersOf } from "imports/manage/import/open-matters";
import { hintAtPlaces } from "imports/manage/import/places";
import { describePreview } from "imports/manage/import/preview";
import { reportImport } from "imports/manage/import/report";
import { runHere } from "imports/manage/import/run-here";
import { readJson } from "imports/manage/read-json";
import { getIntegrationByKey } from "korvessa-importer/constants/feed-data-source";
import type { Imported, Kind } from "korvessa-importer/server/import/context";
import { hasEnded } from "korvessa-importer/server/import/feed-facts";
import {
  fieldFinder,
  findTargets,
  type Kind as FieldKind,
  type Target,
} from "korvessa-importer/server/import/fields";
import { MODELS as IMPORTED } from "korvessa-importer/server/import/import-record";
import { columnsOf, completeMappings } from "korvessa-importer/server/import/mappings";
import { cellOf } from "korvessa-importer/server/import/row";
import { readRecords } from "korvessa-importer/server/import/read-records";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { randomId } from "korvessa-platform/random";
import importJobSchema, { type ImportJob } from "korvessa-schema/models/data-import/import-job/import-job";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { memberOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { ALL_FEED_DATA_SOURCES } from "korvessa-utilities/constants/data-feeds";
import { IMPORT_JOB_DATA_SOURCES, IMPORT_JOB_STATUS } from "korvessa-utilities/constants/data-import";
import { type CommandType, InvalidArgumentError, Option } from "korvessa-vendor/commander";
import { difference, intersection, isEmpty, mapValues, omit, pickBy } from "korvessa-vendor/lodash";

const { IMPORT_JOBS } = COLLECTIONS_NAMES;

const free = { type: Object, blackbox: true, optional: true } as const;

/** What the file of `--with` may hold. */
const settingsSchema = schema({
  mappings: free,
  importSettings: free,
  overwriteSettings: free,
  feedSettings: free,
});
type Settings = DocumentOf<typeof settingsSchema>;

/** The fields that a column fills. A day can be that of the beginning and of the end. */
type Mappings = Readonly<Record<string, readonly string[]>>;

/** The rows with this value in this column. */
type Removal = Readonly<{ column: string; value: string }>;

type Options = Readonly<{
  as: ModelName;
  feed?: string;
  with?: string;
  map?: Mappings;
  dates?: string;
  remove?: Removal;
  preview?: boolean;
  every?: number;
  acceptLosses?: boolean;
  list?: string;
}>;

function addMapping(given: string, others: Mappings = {}): Mappings {
  const middle = given.lastIndexOf("=");
  if (middle < 1) throw new InvalidArgumentError('Write it as in --map "Surname=lastName".');
  const column = given.slice(0, middle);
  return { ...others, [column]: [...(others[column] ?? []), given.slice(middle + 1)] };
}

function readRemoval(given: string): Removal {
  const middle = given.indexOf("=");
  if (middle < 1 || middle === given.length - 1)
    throw new InvalidArgumentError('Write it as in --remove "Status=cancelled".');
  return { column: given.slice(0, middle).trim(), value: given.slice(middle + 1).trim() };
}

function readMinutes(given: string): number {
  const minutes = Number(given);
  if (!(minutes >= 1)) throw new InvalidArgumentError("It must be a number of minutes.");
  return minutes;
}

/** The outside systems of which anything can be read. */
const READ = ALL_FEED_DATA_SOURCES.filter(
  (key) => Object.keys(getIntegrationByKey(key)?.dataFetchers ?? {}).length > 0,
);

/** What the rows become, and what columns can fill there. */
type Aim = Readonly<{ targets: readonly Target[]; collectionName: Imported }>;

/** Fields by their name in mappings, or as a column would be called. */
function findFields(named: string, { targets, collectionName }: Aim): readonly string[] {
  if (targets.some(({ field }) => field === named)) return [named];
  const found = fieldFinder(targets, collectionName)(named);
  if (found.length > 0) return found;
  throw new Error(`There is no field "${named}", only: ${targets.map(({ name }) => name).join(", ")}`);
}

type Source = Pick<ImportJob, "dataSource" | "fileInfo" | "feedInfo">;

const feedNameOf = (feed: string, as: ModelName): string => `${feed} ${as}`;

const findFeed = (communityId: string, name: string) =>
  getCollection(IMPORT_JOBS).findOne({ communityId, "feedInfo.name": name });

async function sourceOf(
  file: string | undefined,
  { as, feed, every, list }: Options,
  { feedSettings }: Settings,
) {
  if ((file === undefined) === (feed === undefined))
    throw new Error("Name either a CSV file or an outside system (--feed).");
  if (file !== undefined && every !== undefined)
    throw new Error("A file is read once: --every is for an outside system (--feed).");
  if (feed !== undefined && list !== undefined)
    throw new Error("An outside system is a list of its own: --list is for a file.");
  if (file !== undefined) {
    const fileInfo = { fileType: "CSV", fileName: file, fileUrl: await handOut(file), list };
    return { dataSource: IMPORT_JOB_DATA_SOURCES.FILE_UPLOAD, fileInfo } satisfies Source;
  }
  const dataSource = ALL_FEED_DATA_SOURCES.find((name) => name === feed);
  if (!dataSource || !getIntegrationByKey(dataSource)?.dataFetchers[MODELS[as]])
    throw new Error(`Nothing here reads ${as} from ${feed}`);
  const feedInfo = {
    name: feedNameOf(dataSource, as),
    dataSource,
    active: every !== undefined,
    dataFeedSettings: feedSettings,
  };
  return { dataSource: IMPORT_JOB_DATA_SOURCES.DATA_FEED, feedInfo } satisfies Source;
}

/** A feed of the same name goes on where it was; a file is a job of its own each time. */
function storeJob(job: Fields & Pick<ImportJob, "communityId">, { feedInfo }: Source): string {
  const jobs = getCollection(IMPORT_JOBS);
  const present = feedInfo && findFeed(job.communityId, feedInfo.name);
  if (!present) return jobs.insert(job);
  const { active, lastImportedAt, lastImportedHash } = present.feedInfo ?? {};
  // One whose time has ended rests on, until somebody names a later end or a rhythm.
  const rests = hasEnded(present) && !memberOf(job["importSettings"], "stopImportsAfter");
  jobs.update(present._id, {
    $set: {
      ...omit(job, "_id"),
      // An import in between leaves the servers' rhythm as it is, also when it is broken off.
      status: present.status,
      frequencyInMin: job["frequencyInMin"] ?? present.frequencyInMin,
      feedInfo: {
        ...feedInfo,
        active: feedInfo?.active || (active && !rests),
        lastImportedAt,
        lastImportedHash,
      },
    },
    // A run that goes on has other settings.
    $unset: { importRunToUpdateId: "" },
  });
  return present._id;
}

/** The columns that somebody has named and no record has. */
const missingColumns = (records: readonly Readonly<Fields>[], { map = {}, remove }: Options): string[] =>
  [...Object.keys(map), ...(remove ? [remove.column] : [])].filter((column) =>
    records.every((record) => cellOf(record, column) === undefined),
  );

/** Which fields columns fill where somebody has said it: the file of settings, or the options, which go before. */
const givenMappings = (settings: Settings, { map = {} }: Options, aim: Aim): Fields =>
  mapValues({ ...settings.mappings, ...map }, (names) =>
    [names]
      .flat()
      .filter(Boolean)
      .flatMap((named) => findFields(String(named), aim)),
  );

/** Of these a column can fill a part, so that a further one takes no other's place. */
const SHARED: readonly string[] = ["date", "list", "labels", "people"] satisfies readonly FieldKind[];

/** What earlier commands have said of columns, without the fields that are gone, or that others fill by now. */
function mappingsBefore(before: Fields, given: Fields, { targets }: Aim): Fields {
  const fieldsOf = (mappings: Fields, column: string): unknown[] => [mappings[column] ?? []].flat();
  const anew = Object.keys(given).flatMap((column) =>
    difference(fieldsOf(given, column), fieldsOf(before, column)),
  );
  const stays = (named: unknown): boolean =>
    targets.some(({ field, kind }) => field === named && (SHARED.includes(kind) || !anew.includes(field)));
  return pickBy(
    mapValues(before, (_, column) => fieldsOf(before, column).filter(stays)),
    // Whose column is to fill nothing has said so.
    (fields, column) => fields.length > 0 || fieldsOf(before, column).length === 0,
  );
}

/** The columns that earlier commands have named for a field which this one gives to another column too. */
function alsoFilling(given: Fields, { mappings }: Settings, { map }: Options): string[] {
  const now = Object.keys({ ...mappings, ...map });
  const filled = now.flatMap((column) => given[column]);
  return difference(Object.keys(given), now).filter(
    (column) => intersection([given[column]].flat(), filled).length > 0,
  );
}

/** What is said now changes what was said before; an empty object ends it. */
const changed = (before: Fields | undefined, now: Fields | undefined): Fields =>
  now && isEmpty(now) ? {} : { ...before, ...now };

/**
 * With what earlier commands have told a feed: it holds until one says it anew. Who only wants it imported now, or accepts
 * its losses, does not mean to end its --remove.
 */
function withEarlier(told: Settings, communityId: string, options: Options, aim: Aim): Settings {
  const known = options.feed && findFeed(communityId, feedNameOf(options.feed, options.as));
  if (!known) return told;
  const { fieldMappings, importSettings, overwriteSettings, feedInfo } = known;
  const given = givenMappings(told, options, aim);
  const isThere = (_: unknown, named: string): boolean => aim.targets.some(({ field }) => field === named);
  // These hold for one import, and until then.
  const passing = ["acceptsLosses", ...(hasEnded(known) ? ["stopImportsAfter"] : [])];
  return {
    mappings: changed(mappingsBefore(fieldMappings?.mappings ?? {}, given, aim), told.mappings),
    importSettings: changed(omit(importSettings, passing), told.importSettings),
    overwriteSettings: changed(pickBy(overwriteSettings?.settings, isThere), told.overwriteSettings),
    feedSettings: told.feedSettings ?? feedInfo?.dataFeedSettings,
  };
}

/** What an import may overwrite, by the names that mappings use. People come and go by their own rules. */
function overwriteOf({ overwriteSettings = {} }: Settings, { targets, collectionName }: Aim): Fields {
  const aim = { targets: targets.filter(({ kind }) => kind !== "people"), collectionName };
  return Object.fromEntries(
    Object.entries(overwriteSettings).flatMap(([named, isOverwritten]) => {
      if (typeof isOverwritten !== "boolean")
        throw new Error(`"overwriteSettings" says true or false of a field, and not so of "${named}"`);
      return findFields(named, aim).map((field) => [field, isOverwritten]);
    }),
  );
}

/** How the rows are read, which of them are to go, and how often. */
const wishesOf = ({ importSettings }: Settings, { dates, remove, every }: Options): Fields => ({
  importSettings: {
    ...importSettings,
    ...(dates !== undefined && { dateTimeFormat: dates }),
    ...(remove && {
      applyRemoveCriteria: true,
      removeCriteriaFieldName: remove.column,
      removeCriteriaCheckOperation: "equals",
      removeCriteriaFieldValue: remove.value,
    }),
  },
  frequencyInMin: every,
});

const readSettings = (file: string | undefined): Settings =>
  settingsSchema.parse(file === undefined ? {} : readJson(file), { filter: false });

const newJob = (communityId: string, source: Source, { as }: Options) => ({
  _id: randomId(),
  communityId,
  dataModelName: MODELS[as],
  status: IMPORT_JOB_STATUS.AWAITING_MAPPING,
  ...source,
});

/** What the rows become. */
function importedAs({ as }: Options): Readonly<{ collectionName: Imported; kind: Kind }> {
  const model = IMPORTED[MODELS[as]];
  if (!model) throw new Error(`${MODELS[as]} cannot be imported`);
  return model;
}

/** What the command has said of the last file of the same list besides its rows. */
function toldBefore(importJobId: string): readonly string[] {
  const jobs = getCollection(IMPORT_JOBS);
  const { fileInfo, communityId, told } = jobs.findOne(importJobId) ?? {};
  if (!fileInfo?.source) return told ?? [];
  const files = { communityId, "fileInfo.source": fileInfo.source, _id: { $ne: importJobId } };
  return jobs.findOne({ ...files, told: { $exists: true } }, { sort: { createdAt: -1 } })?.told ?? [];
}

/** Does the import, and tells what became of it, with the hints that follow from its records. */
async function carryOut(
  importJobId: string,
  { acceptLosses = false }: Options,
  findHints: () => readonly Hint[],
): Promise<void> {
  await runHere(importJobId, acceptLosses);
  const { text, hasFailures } = reportImport(importJobId);
  const hints = findHints();
  console.log([text, ...tellNews(hints, toldBefore(importJobId))].join("\n"));
  const told = hints.flatMap(({ items }) => items);
  getCollection(IMPORT_JOBS).update(importJobId, { $set: { told } });
  if (hasFailures) process.exitCode = 1;
}

async function runImport(named: string, file: string | undefined, options: Options): Promise<void> {
  const told = readSettings(options.with);
  await openStoredData();
  const event = findEvent(named);
  const model = importedAs(options);
  const { collectionName } = model;
  const targets = findTargets(event._id, collectionName);
  const aim = { targets, collectionName };
  const settings = withEarlier(told, event._id, options, aim);
  const source = await sourceOf(file, options, settings);
  const job = newJob(event._id, source, options);
  const parsed = { ...importJobSchema.parse(job), _id: job._id };
  const { jsonArray: records } = await readRecords(parsed, event, { isTest: true });
  if (file !== undefined && records.length === 0)
    throw new Error(`There are no rows in "${file}" below the names of the columns.`);
  const missing = missingColumns(records, options);
  // An outside system may have no such answer yet.
  if (file !== undefined && missing.length > 0)
    throw new Error(`There is no column "${missing[0]}". There are: ${columnsOf(records).join(", ")}`);
  const given = givenMappings(settings, options, aim);
  const mappings = completeMappings(records, given, aim);
  const overwriteSettings = { settings: overwriteOf(settings, aim) };
  const wishes = { overwriteSettings, ...wishesOf(settings, options) };
  if (options.preview) {
    const tried = {
      ...importJobSchema.parse({ ...job, ...wishes, fieldMappings: { mappings } }),
      _id: job._id,
    };
    const hints = [
      ...tellNews(hintAtIds(records, mappings, aim), []),
      ...(await hintAtPlaces(tried, event, records)),
    ];
    console.log([describePreview({ records, targets, mappings }), ...hints].join("\n\n"));
    return;
  }
  // The other columns of an outside system are matched at each run.
  const fieldMappings = { mappings: file === undefined ? given : mappings };
  const hintAtPlans = watchPlans(event);
  const jobId = storeJob({ ...job, ...wishes, fieldMappings }, source);
  // Outside systems tell much that nobody has asked for.
  await carryOut(jobId, options, () =>
    file === undefined
      ? [
          ...missing.map((column) =>
            hint(`Nothing has a column "${column}" yet, as far as was tried. It counts once something does.`),
          ),
          ...alsoFilling(given, told, options).map((column) =>
            hint(
              `"${column}" goes on filling the same field, as an earlier command has said: --map "${column}=" ends that.`,
            ),
          ),
          ...hintAtStrangersOf(jobId, event),
        ]
      : [
          ...hintAtIds(records, mappings, aim),
          ...hintAtColumns(records, mappings, options.remove?.column),
          ...((options.remove ?? settings.importSettings) ? [] : hintAtCalledOff(records)),
          ...hintAtLetters(records, mappings),
          ...hintAtPictures(records, mappings),
          ...(collectionName === COLLECTIONS_NAMES.MEETINGS ? hintAtRooms(records, mappings) : []),
          hintAtPlans(),
          // They check people in too, whatever the list says of them.
          ...(Object.values(mappings).flat().includes("membership.isEventStaff")
            ? [hint(describeAdministrators(event))]
            : []),
          ...hintAtStrangers(records, mappings, event, {
            ...model,
            source: getCollection(IMPORT_JOBS).findOne(jobId)?.fileInfo?.source ?? jobId,
          }),
        ],
  );
}

const OPTIONS = [
  new Option("--as <what>", "what the rows are").choices(Object.keys(MODELS)).makeOptionMandatory(),
  new Option("--preview", "shows the columns, the first records and what they can fill; writes nothing"),
  new Option(
    "--map <column=field>",
    "what a column fills, where its name does not say it; can be repeated",
  ).argParser(addMapping),
  new Option(
    "--dates <format>",
    'how days and times are written, where not as in 2027-05-04 09:00: "DD/MM/YYYY HH:mm"',
  ),
  new Option(
    "--remove <column=value>",
    'takes out of the event what stands in rows with this value, unless another row keeps it: "Status=cancelled"',
  ).argParser(readRemoval),
  new Option(
    "--accept-losses",
    "also takes away most of what earlier lists have brought, which is refused as a sign of a broken list",
  ),
  new Option(
    "--list <name>",
    'the earlier file whose place this one takes, by its name, or "new" where both count; asked where two files name the same speakers, staff, tags or films',
  ),
  new Option("--feed <system>", `an outside system: ${READ.join(", ")}`),
  new Option(
    "--with <file>",
    'a JSON file with mappings, importSettings, overwriteSettings and feedSettings, as in { "feedSettings": { "eventId": "…" } }',
  ),
  new Option(
    "--every <minutes>",
    "lets the servers import from the outside system again and again",
  ).argParser(readMinutes),
];

const HELP = `
A file goes on with the list of its own name and folder; dates, "(2)" and "v2" do not count. A new file
that names speakers, staff, tags or films where another one does is asked about once, before anything is
written. What a row says anew comes in, and whom its cells no longer name goes; all else stays, whoever
has put it there. A row that is missing says nothing. People are known by their address, else by the id
that this list has for them, and nobody gets an account that somebody else has used. Only --remove takes
people, booths and sessions out, and nobody who has a part on stage or at a booth. Whoever was taken
out, by a list or by you, stays out while the lists say the same. A new list, id, name or address brings
them back, and so does a row that no longer calls them off. A row that fails is named at each import;
everything else is said once.

In the file of --with, "overwriteSettings" says it otherwise for single fields:
{ "overwriteSettings": { "Job title": true, "Photo": false } } brings the title at each import, and
a photo only to those who have none.

A later command for the same outside system changes what it names, and leaves the rest: without
further options it imports now. In the file of --with { "importSettings": {} } ends --remove, and null
a single setting; one that the file no longer names stays. --map "Column=" ends what a column fills.`;

export function importData(program: CommandType): void {
  const command = program
    .command("import")
    .description("brings people, organisations or an agenda from a CSV file or an outside system")
    .argument("<event>", "its slug, domain or id")
    .argument("[file]", "a CSV file whose first row names the columns")
    .addHelpText("after", HELP)
    .action(runImport);
  for (const option of OPTIONS) command.addOption(option);
}

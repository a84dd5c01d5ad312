import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { Imported } from "korvessa-importer/server/import/context";
import { findTargets, OUTSIDE_ID } from "korvessa-importer/server/import/fields";
import { FULL_NAME, isFullName, splitName } from "korvessa-importer/server/import/full-name";
import { hasVideoService, LIVE } from "korvessa-importer/server/import/live";
import type { Fields } from "korvessa-platform/ejson";
import moment, { type Moment } from "korvessa-utilities/common/dates";
import { findUpload } from "korvessa-utilities/lib/files/own-files";
import { get, omit, toString } from "korvessa-vendor/lodash";

/** A row by what it fills. Of a column that it does not have it says nothing. */
export type Row = Readonly<{
  fields: Fields;
  /** Those of these fields that it leaves empty. Lists are empty then. */
  emptied: readonly string[];
  /** Files, links and other texts of which a field holds several. */
  lists: Readonly<Record<string, readonly string[]>>;
  /** By the id of their set. */
  labels: Readonly<Record<string, readonly string[]>>;
  /** By their role, as the outside system knows them, or by their e-mail addresses. */
  people: Readonly<Record<string, readonly string[]>>;
  /** The dates for which it names a day and no time. */
  days: readonly string[];
  /** By what the outside system knows it. Several columns may say that: the last one counts, and is the one in `fields`. */
  ids: readonly string[];
  /** Whether first name and surname come out of one column, where nobody can tell them apart for sure. */
  hasFullName?: boolean;
  /** Whether it asks for a live session where there is no video service. */
  lacksVideo?: boolean;
}>;

export const NO_ROW: Row = { fields: {}, emptied: [], lists: {}, labels: {}, people: {}, days: [], ids: [] };

type Reading = Readonly<{
  communityId: string;
  collectionName: Imported;
  /** Which column fills which field, or fields. */
  mappings: Readonly<Fields>;
  dateTimeFormat?: string | undefined;
  timeZone?: string | undefined;
}>;

/** Also what spreadsheets of several languages write where a formula looks something up and finds nothing. */
const NOTHING = /^\s*(#(N\/[ABD]!?|NV|I\/T|SAKNAS!|PUUTTUU!)\s*)?$/;

export const isEmpty = (value: unknown): boolean =>
  value === null || (typeof value === "string" && NOTHING.test(value));

/** A column by its name, or by its path where the record holds it inside of another one. */
export const cellOf = (record: Readonly<Fields>, column: string): unknown =>
  Object.hasOwn(record, column) ? record[column] : get(record, column);

/** Several values stand in one column with marks between them, or below each other. One that belongs to a value is written "\,". */
const partedBy =
  (mark: RegExp) =>
  (value: unknown): string[] =>
    (Array.isArray(value) ? value.map(String) : String(value).split(mark))
      .map((text) => text.replaceAll(/\\([,;])/g, "$1").trim())
      .filter(Boolean);

const textsOf = partedBy(/(?<!\\),|[\r\n]/);

/** Forms put semicolons between the answers to one question. */
const labelsIn = partedBy(/(?<!\\)[,;]|[\r\n]/);

/** Ids and addresses hold no semicolon: some tools put it between them. */
const knownIn = (value: unknown): string[] =>
  textsOf(value)
    .flatMap((text) => text.split(";"))
    .map((text) => text.trim())
    .filter(Boolean);

const wordOf = (value: unknown): string => String(value).trim().toLowerCase();

/** As registration tools and spreadsheets say it in several languages. */
const YES =
  "yes y 1 true ja oui sí sì si sim kyllä wahr vrai sann sant sand vero verdadero verdadeiro waar tosi tak prawda";
const NO =
  "no n 0 false nein nej nei nee non não ei falsch faux usann falskt falsk falso onwaar epätosi nie fałsz";

const FLAGS: ReadonlyMap<string, boolean> = new Map([
  ...YES.split(" ").map((word) => [word, true] as const),
  ...NO.split(" ").map((word) => [word, false] as const),
]);

const SALUTATION =
  /^((mr|mrs|ms|miss|mx|dr|prof|med|herr|frau|fru|mme|mlle|m|sig|sra?|dhr|mevr)(\.\s*|\s+|$))+$/i;

/** What the "Title" of many forms holds, and says nothing of a job. In a column that is called after the job, "Prof." is one. */
const isSalutation = (column: string, key: string, value: unknown): boolean =>
  key === "title" && /^title$/i.test(column) && SALUTATION.test(wordOf(value));

const TAG = /<\/?[a-z][^>]*>/i;

/** Plain text keeps its lines where markup is shown. */
const markupOf = (value: unknown): unknown =>
  typeof value === "string" && !TAG.test(value) ? value.trim().replaceAll(/\r?\n/g, "<br/>") : value;

/** Files that this server keeps are exported with its host, and stored without. */
const withoutHost = (value: unknown): unknown =>
  (typeof value === "string" && findUpload(value)?.url) || value;

/** What one column says of one field. What cannot be read stays as it came, so that the field can refuse it. */
const READERS = {
  field: withoutHost,
  private: withoutHost,
  mode: toString,
  markup: markupOf,
  flag: (value: unknown): unknown => FLAGS.get(wordOf(value)) ?? value,
  /** Any other text says nothing of it. */
  right: (value: unknown): unknown => FLAGS.get(wordOf(value)),
  word: wordOf,
} as const;

/** What one column says of a list. */
const LIST_READERS = { list: textsOf, labels: labelsIn, people: knownIn } as const;

/** As spreadsheets write a day and a time of it. */
const COMMON_FORMATS = ["YYYY-MM-DD H:mm", "YYYY-MM-DD h:mm A"];

/** Year, month and day. */
const DAY_PARTS = 3;

/** The part of a format that is about the time, as in "DD.MM.YYYY HH:mm". */
const TIME_FORMAT = /\W*[Hh]+\W+m+(\W+s+)?(\s*[Aa])?\W*/;

const TIME_OF_DAY = /^\d{1,2}[:.]\d{2}/;

/** The day and the time may stand in two columns, in either order. */
const joinDate = (texts: readonly string[]): string =>
  [
    ...texts.filter((text) => !TIME_OF_DAY.test(text)),
    ...texts.filter((text) => TIME_OF_DAY.test(text)),
  ].join(" ");

/** Makes rows of records, by the job's mapping. Throws when that names a field that there is not. */
export function rowReader({
  communityId,
  collectionName,
  mappings,
  dateTimeFormat,
  timeZone = "UTC",
}: Reading): (record: Readonly<Fields>) => Row {
  const known = new Map(findTargets(communityId, collectionName).map((target) => [target.field, target]));
  const targets = Object.entries(mappings).flatMap(([column, fields]) =>
    [fields].flat().flatMap((field) => {
      if (typeof field !== "string" || field === "") return [];
      const target = known.get(field);
      if (!target) throw new ImporterError("Invalid Mapping", `There is no field "${field}" to be imported`);
      return { column, ...target };
    }),
  );
  if (targets.length === 0) throw new ImporterError("No Mapping", "No column fills a field");
  // Else a mistyped one would count as Greenwich's, and move the whole agenda.
  if (targets.some(({ kind }) => kind === "date") && !moment.tz.zone(timeZone))
    throw new ImporterError("No Time Zone", `"${timeZone}" is no time zone: write it as in Europe/Berlin`);
  const formats = [...(dateTimeFormat ? [dateTimeFormat] : []), moment.ISO_8601];
  const dayFormats = dateTimeFormat ? [dateTimeFormat.replace(TIME_FORMAT, "")] : [];

  function readDate(text: string, columns: readonly string[]): Moment {
    const date = moment.tz(text, formats, timeZone);
    if (date.isValid()) return date;
    const common = moment.tz(text, [...COMMON_FORMATS, ...dayFormats], true, timeZone);
    if (common.isValid()) return common;
    const where = columns.length > 1 ? `columns "${columns.join('", "')}"` : `column "${columns[0]}"`;
    const known = dateTimeFormat ? `"${dateTimeFormat}"` : "2027-05-04 09:00";
    throw new ImporterError("Invalid Date", `"${text}" in the ${where} is no date like ${known}`);
  }

  return (record) => {
    const fields: Fields = {};
    const empty = new Set<string>();
    const all: Record<"list" | "labels" | "people", Record<string, string[]>> = {
      list: {},
      labels: {},
      people: {},
    };
    const dates = new Map<string, { columns: string[]; texts: string[] }>();
    const ids: string[] = [];
    let fullName = "";
    for (const { column, key, kind } of targets) {
      const value = cellOf(record, column);
      if (value === undefined || isSalutation(column, key, value)) continue;
      if (kind === "list" || kind === "labels" || kind === "people") {
        const lists = all[kind];
        lists[key] = [...(lists[key] ?? []), ...(isEmpty(value) ? [] : LIST_READERS[kind](value))];
      } else if (isEmpty(value)) empty.add(key);
      else if (FULL_NAME.includes(key) && isFullName(mappings[column])) fullName = toString(value);
      else if (kind === "date") {
        const { columns, texts } = dates.get(key) ?? { columns: [], texts: [] };
        dates.set(key, { columns: [...columns, column], texts: [...texts, toString(value)] });
      } else {
        const read = READERS[kind](value);
        if (read !== undefined) fields[key] = read;
        if (key === OUTSIDE_ID[collectionName]) ids.push(toString(value).trim());
      }
    }
    if (fullName) Object.assign(fields, splitName(fullName, fields));
    const days: string[] = [];
    for (const [key, { columns, texts }] of dates) {
      const date = readDate(joinDate(texts), columns);
      fields[key] = date.toDate();
      if (date.parsingFlags().parsedDateParts.length <= DAY_PARTS) days.push(key);
    }
    const isOneDay = dates.get("endsAt")?.columns.some((one) => dates.get("startsAt")?.columns.includes(one));
    const { startsAt, endsAt } = fields;
    if (startsAt instanceof Date && endsAt instanceof Date && endsAt < startsAt) {
      // The day of the start without a time is no end.
      if (days.includes("endsAt") && moment.tz(startsAt, timeZone).isSame(endsAt, "day")) {
        delete fields["endsAt"];
        if (!isOneDay) empty.add("endsAt");
      }
      // A day that stands once for both is the start's: an earlier end is after midnight.
      else if (isOneDay) fields["endsAt"] = moment.tz(endsAt, timeZone).add(1, "day").toDate();
    }
    const lacksVideo = fields["enabledForZEMLO"] === true && !hasVideoService();
    const emptied = [...empty].filter((key) => !Object.hasOwn(fields, key));
    const { list: lists, labels, people } = all;
    return {
      // As nothing is said of it now, it becomes live with the first import that finds a service.
      fields: lacksVideo ? omit(fields, LIVE) : fields,
      ...{ emptied, lists, labels, people, days, ids },
      hasFullName: fullName !== "",
      lacksVideo,
    };
  };
}

import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { Imported } from "korvessa-importer/server/import/context";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import moment from "korvessa-utilities/common/dates";
import { ATTRIBUTE_TYPE_DATE } from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { get } from "korvessa-vendor/lodash";

const { LABEL_SETS, MEETINGS, MEETINGS_ROLES, ORGANIZATIONS_PROFILES, PEOPLE_PROFILES, PROFILES_ATTRIBUTES } =
  COLLECTIONS_NAMES;

/** What all communities' records have and an import may fill. Rights and references are none of these. */
const FIELDS: Readonly<Record<Imported, readonly string[]>> = {
  [PEOPLE_PROFILES]: [
    "firstName",
    "lastName",
    "credentials",
    "gender",
    "ceuCredits",
    "externalProfileUrl",
    "membership.externalId",
    "email",
    "photo",
  ],
  [MEETINGS]: [
    "name",
    "description",
    "externalId",
    "startsAt",
    "endsAt",
    "duration",
    "capacity",
    "ceuCredit",
    "pollUrl",
    "isPoster",
    "isRestricted",
    "enabledForWaitList",
    "enabledForZEMLO",
    "meetingZEMLOMode",
    "enabledForVirtualVideos",
    "location",
    "parentExternalId",
  ],
  [ORGANIZATIONS_PROFILES]: [
    "name",
    "description",
    "membership.externalId",
    "enabledForLeadRetrieval",
    "enabledForTradeShow",
    "location",
    "photo",
  ],
};

const DATES: readonly string[] = ["startsAt", "endsAt"];

/** Names of labels go to the set that the field names, ids of people to their role. */
const [LABELS, PEOPLE] = ["labels.", "people."];
export const STAFF = "staff";

type Target = Readonly<{ field: string; kind: "field" | "date" | "labels" | "people" }>;

/** A row by what it fills. What it leaves empty is absent. */
export type Row = Readonly<{
  fields: Fields;
  /** By the id of their set. */
  labels: Readonly<Record<string, readonly string[]>>;
  /** By their role, as the outside system knows them, or by their e-mail addresses. */
  people: Readonly<Record<string, readonly string[]>>;
}>;

type Reading = Readonly<{
  communityId: string;
  collectionName: Imported;
  /** Which column fills which field, or fields. */
  mappings: Readonly<Fields>;
  dateTimeFormat?: string | undefined;
  timeZone?: string | undefined;
}>;

function findTarget(field: string, communityId: string, collectionName: Imported): Target {
  const scope = { communityId, collectionName };
  if (FIELDS[collectionName].includes(field))
    return { field, kind: DATES.includes(field) ? "date" : "field" };
  if (field.startsWith(PEOPLE)) {
    const role = field.slice(PEOPLE.length);
    const isKnown =
      collectionName === MEETINGS
        ? getCollection(MEETINGS_ROLES).findOne({ communityId, key: role }) !== undefined
        : collectionName === ORGANIZATIONS_PROFILES && role === STAFF;
    if (isKnown) return { field: role, kind: "people" };
  }
  if (field.startsWith(LABELS)) {
    const set = getCollection(LABEL_SETS).findOne({ _id: field.slice(LABELS.length), ...scope });
    if (set) return { field: set._id, kind: "labels" };
  }
  const attribute = getCollection(PROFILES_ATTRIBUTES).findOne({ name: field, ...scope });
  if (!attribute) throw new ImporterError("Invalid Mapping", `There is no field "${field}" to be imported`);
  return { field, kind: attribute.type === ATTRIBUTE_TYPE_DATE ? "date" : "field" };
}

const isEmpty = (value: unknown): boolean => value === undefined || value === null || value === "";

/** A column by its name, or by its path where the record holds it inside of another one. */
export const cellOf = (record: Readonly<Fields>, column: string): unknown =>
  Object.hasOwn(record, column) ? record[column] : get(record, column);

/** Several values stand in one column with commas between them. One that belongs to a value is written "\,". */
const textsOf = (value: unknown): string[] =>
  (Array.isArray(value) ? value.map(String) : String(value).split(/(?<!\\),/))
    .map((text) => text.replaceAll("\\,", ",").trim())
    .filter(Boolean);

/** Makes rows of records, by the job's mapping. Throws when that names a field that there is not. */
export function rowReader({
  communityId,
  collectionName,
  mappings,
  dateTimeFormat,
  timeZone = "UTC",
}: Reading): (record: Readonly<Fields>) => Row {
  const targets = Object.entries(mappings).flatMap(([column, fields]) =>
    [fields]
      .flat()
      .flatMap((field) =>
        typeof field === "string" && field !== ""
          ? { column, ...findTarget(field, communityId, collectionName) }
          : [],
      ),
  );
  if (targets.length === 0) throw new ImporterError("No Mapping", "No column fills a field");
  const formats = [...(dateTimeFormat ? [dateTimeFormat] : []), moment.ISO_8601];

  function readDate(value: unknown, column: string): Date {
    const date = moment.tz(String(value), formats, timeZone);
    if (!date.isValid())
      throw new ImporterError("Invalid Date", `"${String(value)}" in the column "${column}" is no date`);
    return date.toDate();
  }

  return (record) => {
    const fields: Fields = {};
    const labels: Record<string, string[]> = {};
    const people: Record<string, string[]> = {};
    for (const { column, field, kind } of targets) {
      const value = cellOf(record, column);
      if (isEmpty(value)) continue;
      if (kind === "field") fields[field] = value;
      else if (kind === "date") fields[field] = readDate(value, column);
      else {
        const lists = kind === "labels" ? labels : people;
        lists[field] = [...(lists[field] ?? []), ...textsOf(value)];
      }
    }
    return { fields, labels, people };
  };
}

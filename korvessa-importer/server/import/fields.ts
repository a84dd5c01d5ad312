import type { Imported } from "korvessa-importer/server/import/context";
import { getCollection } from "korvessa-platform/collection/registry";
import {
  ATTRIBUTE_TYPE_BOOLEAN,
  ATTRIBUTE_TYPE_BOOLEAN_WITH_NULL,
  ATTRIBUTE_TYPE_DATE,
  ATTRIBUTE_TYPE_LABELS,
  ATTRIBUTE_TYPE_LINKS,
  ATTRIBUTE_TYPE_RICH_TEXT,
  ATTRIBUTE_TYPE_STRING_ARRAY,
} from "korvessa-utilities/constants/attribute-types";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { PHONE_NUMBER_ATTRIBUTE } from "korvessa-utilities/constants/community-feature-hooks";
import { pickBy, reject, sortBy } from "korvessa-vendor/lodash";

const { LABEL_SETS, MEETINGS, MEETINGS_ROLES, ORGANIZATIONS_PROFILES, PEOPLE_PROFILES, PROFILES_ATTRIBUTES } =
  COLLECTIONS_NAMES;

/** How a column is read: "list" and what follows it take several values from one column. */
export type Kind =
  | "field"
  | "markup"
  | "flag"
  | "right"
  | "private"
  | "mode"
  | "word"
  | "date"
  | "list"
  | "labels"
  | "people";

/**
 * Only a column of which somebody has said so fills these: its name may be that of a question to those who register, who have
 * given their number to the organisers alone.
 */
const isReserved = ({ kind }: Target): boolean => kind === "right" || kind === "private";

/** Something that a column can fill. */
export type Target = Readonly<{
  /** As mappings name it. */
  field: string;
  /** As people call it: a column of this name needs no mapping. */
  name: string;
  kind: Kind;
  /** Where the row keeps the value: the field, the label set's id, or the role. */
  key: string;
}>;

type Known = Readonly<Record<string, string | readonly [name: string, kind: Kind]>>;

/** What all communities' records have and an import may fill. References are none of these. */
const FIELDS: Readonly<Record<Imported, Known>> = {
  [PEOPLE_PROFILES]: {
    "membership.externalId": "Id",
    email: "E-mail",
    firstName: "First name",
    lastName: "Last name",
    credentials: "Credentials",
    gender: ["Gender", "word"],
    photo: "Photo",
    ceuCredits: "CEU credits",
    externalProfileUrl: "External profile",
    "membership.isVisible": ["Visible", "flag"],
    /** They check people in. Of rights an import gives this one alone. */
    "membership.isEventStaff": ["Event staff", "right"],
    /** By this id the outside system knows the person in all events of the account. */
    "person.externalId": "Person id",
  },
  [MEETINGS]: {
    externalId: "Id",
    name: "Name",
    description: ["Description", "markup"],
    startsAt: ["Start", "date"],
    endsAt: ["End", "date"],
    duration: "Duration",
    location: "Location",
    capacity: "Capacity",
    parentExternalId: "Parent id",
    ceuCredit: "CEU credit",
    pollUrl: "Poll",
    isPoster: ["Poster", "flag"],
    /** The hours at which booths can be called. */
    isTalkNow: ["Talk Now", "flag"],
    isRestricted: ["Restricted", "flag"],
    enabledForWaitList: ["Wait list", "flag"],
    enabledForZEMLO: ["Live", "flag"],
    meetingZEMLOMode: ["Live mode", "mode"],
    enabledForAutoRecord: ["Auto record", "flag"],
    publishRecording: ["Publish recording", "flag"],
    enabledForVirtualVideos: ["Virtual videos", "flag"],
    files: ["Files", "list"],
    videos: ["Videos", "list"],
  },
  [ORGANIZATIONS_PROFILES]: {
    "membership.externalId": "Id",
    name: "Name",
    description: ["Description", "markup"],
    location: "Location",
    photo: "Photo",
    enabledForLeadRetrieval: ["Lead retrieval", "flag"],
    enabledForTradeShow: ["Trade show", "flag"],
  },
};

/** The field by which an outside system knows a record. */
export const OUTSIDE_ID: Readonly<Record<Imported, string>> = {
  [PEOPLE_PROFILES]: "membership.externalId",
  [MEETINGS]: "externalId",
  [ORGANIZATIONS_PROFILES]: "membership.externalId",
};

/** What is kept under another name, since an outside system tells it in another way. */
const STORED_AS: Readonly<Record<string, string>> = {
  endsAt: "duration",
  files: "filesIds",
  location: "locationId",
  parentExternalId: "parentId",
  photo: "picture",
  videos: "filesIds",
};

/** The name under which a record holds what a column fills. */
export const storedNameOf = (field: string): string =>
  field.startsWith("labels.") ? "labelsIds" : (STORED_AS[field] ?? field);

export const STAFF = "staff";

const KINDS: ReadonlyMap<string | undefined, Kind> = new Map<string | undefined, Kind>([
  [ATTRIBUTE_TYPE_BOOLEAN, "flag"],
  [ATTRIBUTE_TYPE_BOOLEAN_WITH_NULL, "flag"],
  [ATTRIBUTE_TYPE_DATE, "date"],
  [ATTRIBUTE_TYPE_LINKS, "list"],
  [ATTRIBUTE_TYPE_RICH_TEXT, "markup"],
  [ATTRIBUTE_TYPE_STRING_ARRAY, "list"],
]);

const kindOf = (field: string, type: string | undefined): Kind =>
  field === PHONE_NUMBER_ATTRIBUTE.name ? "private" : (KINDS.get(type) ?? "field");

const rolesOf = (communityId: string, collectionName: Imported): readonly { key: string; name: string }[] => {
  if (collectionName === ORGANIZATIONS_PROFILES) return [{ key: STAFF, name: "Staff" }];
  if (collectionName !== MEETINGS) return [];
  const roles = getCollection(MEETINGS_ROLES).find({ communityId }).fetch();
  return roles.flatMap(({ key, name }) => (key ? { key, name } : []));
};

/** All that columns can fill in a community: what every one has, its labels, the roles of people, its own fields. */
export function findTargets(communityId: string, collectionName: Imported): readonly Target[] {
  const scope = { communityId, collectionName };
  const shared = Object.entries(FIELDS[collectionName]).map(([field, known]): Target => {
    const [name, kind] = typeof known === "string" ? [known, "field" as const] : known;
    return { field, name, kind, key: field };
  });
  const people = rolesOf(communityId, collectionName).map(({ key, name }): Target => ({
    field: `people.${key}`,
    name,
    kind: "people",
    key,
  }));
  const attributes = getCollection(PROFILES_ATTRIBUTES).find(scope).fetch();
  const shown = new Set(attributes.map(({ labelSetId }) => labelSetId));
  // An event that was copied has sets of the same name: a column means the one whose labels people see.
  const labels = sortBy(getCollection(LABEL_SETS).find(scope).fetch(), ({ _id }) => !shown.has(_id)).map(
    ({ _id, name }): Target => ({ field: `labels.${_id}`, name, kind: "labels", key: _id }),
  );
  const own = attributes.flatMap(({ name: field, label, type }): Target | [] =>
    !field || type === ATTRIBUTE_TYPE_LABELS || shared.some((each) => each.field === field)
      ? []
      : { field, name: label || field, kind: kindOf(field, type), key: field },
  );
  return [...shared, ...people, ...labels, ...own];
}

/** What registration tools, spreadsheets and exhibitor lists call the same things. */
const ALSO: Readonly<Record<Imported, Readonly<Record<string, readonly string[]>>>> = {
  [PEOPLE_PROFILES]: {
    email: ["E-mail address", "Mail"],
    firstName: ["Given name", "Name", "Full name"],
    lastName: ["Surname", "Family name", "Name", "Full name"],
    title: ["Title", "Position"],
    companyName: ["Company name", "Organization", "Organisation"],
    phoneNumber: ["Phone", "Telephone", "Mobile"],
    description: ["About", "Biography", "Bio"],
  },
  [MEETINGS]: {
    name: ["Title", "Session", "Session title", "Session name"],
    description: ["Abstract"],
    startsAt: ["Start time", "Starts", "Start date", "Date", "Day"],
    endsAt: ["End time", "Ends", "End date", "Date", "Day"],
    location: ["Room"],
    meetingZEMLOMode: ["ZEMLO mode"],
  },
  [ORGANIZATIONS_PROFILES]: {
    name: ["Company", "Company name", "Organization", "Organisation", "Exhibitor"],
    description: ["About"],
    location: ["Booth", "Stand"],
    links: ["Website"],
    photo: ["Logo"],
    "people.staff": ["Contact", "Contact e-mail"],
  },
};

/** "First name", "first_name" and "firstName" are one, and so are "Speaker" and "speakers". */
const plain = (name: string): string =>
  name
    .toLowerCase()
    .replace(/[^\p{L}\p{N}]/gu, "")
    .replace(/s$/, "");

/**
 * Answers what a name stands for, however it is written. A day may be that of the beginning and of the end, and a name that of
 * the first name and of the surname.
 */
export function fieldFinder(
  targets: readonly Target[],
  collectionName: Imported,
): (name: string) => readonly string[] {
  const byName = new Map<string, string>();
  // What an event has itself under such a name goes before that.
  for (const { field, name } of sortBy(targets, isReserved))
    for (const known of [field, field.replace(/^.*\./, ""), name])
      if (!byName.has(plain(known))) byName.set(plain(known), field);
  const fields = new Set(targets.map(({ field }) => field));
  const also = Object.entries(ALSO[collectionName]).filter(([field]) => fields.has(field));
  return (given) => {
    const field = byName.get(plain(given));
    if (field !== undefined) return [field];
    return also.flatMap(([named, names]) =>
      names.some((name) => plain(name) === plain(given)) ? [named] : [],
    );
  };
}

/** Which columns fill what by their names alone. */
export function matchColumns(
  columns: readonly string[],
  targets: readonly Target[],
  collectionName: Imported,
): Record<string, readonly string[]> {
  const find = fieldFinder(reject(targets, isReserved), collectionName);
  return pickBy(
    Object.fromEntries(columns.map((column) => [column, find(column)])),
    ({ length }) => length > 0,
  );
}

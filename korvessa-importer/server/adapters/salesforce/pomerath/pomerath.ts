/*
 * Lists special events, and fetches the people of one event from two objects, attendees and
 * speakers. The objects are queried in turn, and `toRows` joins the fields of each record with
 * those of its contact. Rows of both kinds share one set of columns and end up in one list,
 * attendees first.
 */
import { fetched, GAPS } from "korvessa-importer/server/adapters/common/data-fetcher";
import {
  ask,
  dataBy,
  events,
  of,
  rowsOf,
  tenantName,
} from "korvessa-importer/server/adapters/salesforce/tenant";
import type { Fields } from "korvessa-platform/ejson";
import { get, toString } from "korvessa-vendor/lodash";

export const getPomerathEvents = events(() => "SELECT Id, Name FROM evt__Special_Event__c");

/** Columns by the fields of whoever a record is about. */
const CONTACT = {
  Email: "Email",
  "Membership Type": "Membership_Type__c",
  "Industry Category": "Industry_Sector__c",
  Company: "npsp__Primary_Affiliation__c",
  "Home Phone": "HomePhone",
  Gender: "Gender__c",
  Ribbons: "Ribbon__c",
  "Twitter Handle": "Twitter_Handle__c",
  "Company Name": "Company_Name__c",
  "Ribbon Types": "Ribbon_Types__c",
  "Speaker Biography": "Speaker_Biography__c",
} as const;

const ATTENDEE = {
  "Event External Id": "Id",
  "First Name": "evt__First_Name__c",
  "Last Name": "evt__Last_Name__c",
  Country: "evt__Mailing_Country__c",
  "Zip Code": "evt__Mailing_Postal_Code__c",
  State: "evt__Mailing_State__c",
  City: "evt__Mailing_City__c",
  Address: "evt__Mailing_Street__c",
  Title: "evt__Title__c",
  "Profile Photo": "evt__Image_URL__c",
  "Invitation Status": "evt__Invitation_Status__c",
} as const;

/**
 * There are no columns for names here. The query for speakers asks for `Name` as well, and
 * `toRows` splits it.
 */
const SPEAKER = {
  "Event External Id": "Id",
  Title: "evt__Title__c",
  "Profile Photo": "evt__Image_URL__c",
  "Participant Type": "Participant_Type__c",
  "Biography Status": "Biography_Status__c",
} as const;

/**
 * Keys that the tables share appear once. A speaker's row thus has a null `City`, and an
 * attendee's a null `Biography Status`. Since `complete` tests with `||`, an empty string, 0 and
 * false become null as well.
 */
const ALL_COLUMNS = [...Object.keys({ ...ATTENDEE, ...SPEAKER, ...CONTACT }), "Twitter URL"];

const TWITTER = "https://twitter.com/";

/** Every column is there, and what is empty is null. */
const complete = (row: Readonly<Fields>): Fields =>
  Object.fromEntries(ALL_COLUMNS.map((column) => [column, row[column] || null]));

/**
 * The table and the relation are bound first, which leaves a function of the records alone, as
 * `ask` takes for its last argument.
 */
const toRows =
  (columns: Readonly<Record<string, string>>, relation: string) =>
  (records: readonly Fields[]): Fields[] =>
    records.map((record) => {
      const [row = {}] = rowsOf(columns)([record]);
      // `Object` turns a missing contact into an empty object, so the mapping still has something
      // to read.
      const [contact = {}] = rowsOf(CONTACT)([Object(get(record, relation))]);
      const handle = contact["Twitter Handle"];
      // "One Two Three" gives "One" and "Three", and a single word serves as both names. The
      // columns of an attendee's own names are spread later and replace these.
      const names = typeof record["Name"] === "string" ? record["Name"].split(" ") : [];
      return complete({
        "First Name": names[0],
        "Last Name": names.at(-1),
        ...row,
        ...contact,
        "Twitter URL": handle && TWITTER + toString(handle).replace("@", ""),
      });
    });

const nameOf = (name: string): string => tenantName("pomerath", name);

/** Who attends and who speaks are records of different kinds. */
export const getPomerathPeople = dataBy(async (feed) => {
  const kinds = [
    { from: nameOf("attendeeObject"), columns: ATTENDEE, relation: "evt__Contact__r", names: [] },
    { from: nameOf("speakerObject"), columns: SPEAKER, relation: "Contact__r", names: ["Name"] },
  ] as const;
  // One query waits for the other, which keeps the order of `kinds` in the answers.
  const answers = [];
  for (const { from, columns, relation, names } of kinds) {
    const select = [...Object.values(columns), ...names, ...of(relation, ...Object.values(CONTACT))];
    const where = `${nameOf("eventField")} = '{{ eventId }}'`;
    answers.push(await ask(feed, { from, select, where }, toRows(columns, relation)));
  }
  const people = answers.flatMap(({ jsonArray }) => jsonArray);
  // Each answer holds its raw data as JSON text. Parsed, they form one array with the records of
  // each kind.
  const raw = answers.map(({ rawData }): unknown => JSON.parse(rawData));
  // `GAPS` is spread last, so its fields stand over those of the same name from `fetched`.
  return { ...fetched(people, raw), ...GAPS };
});

/*
 * Fetches events, people, sessions and partner organizations, and shapes them into rows. People
 * and sessions each take two queries, one for fellows and one for partners, whose answers are
 * merged into a single result. Sessions name their attendees by contact id, so the `ContactId`
 * column of people and the attendees of the agenda must go on reading the same field. Events and
 * organizations need one query each.
 */
import { recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import {
  ago,
  ask,
  data,
  dataBy,
  events,
  inner,
  of,
  rowsOf,
} from "korvessa-importer/server/adapters/salesforce/tenant";
import type { Fields } from "korvessa-platform/ejson";
import moment from "korvessa-utilities/common/dates";
import { get } from "korvessa-vendor/lodash";

export const getDunvorraEvents = events(
  () =>
    `SELECT Id, Name, Event_Start_Date__c FROM Event__c WHERE Event_Start_Date__c >= ${ago("month")} AND IsDeleted = false`,
);

/**
 * Keys are the columns of a row and values are the field paths. The paths make up the select list
 * as well, so a field added here is both fetched and mapped.
 */
const CONTACT = {
  ContactId: "Contact__r.Id",
  FirstName: "Contact__r.FirstName",
  LastName: "Contact__r.LastName",
  Email: "Contact__r.Email",
  Phone: "Contact__r.Phone",
  Title: "Contact__r.Title",
  Description: "Contact__r.Description",
  PhotoUrl: "Contact__r.Photo_URL__c",
} as const;

const FELLOWS = { Id: "Id", ...CONTACT, Status: "Status__c", Coach: "Coach__c" } as const;
const PARTNERS = { Id: "Id", ...CONTACT, Status: "Status__c", Company: "Partner_Name__c" } as const;

/** Who comes, from which object, with the marks that all of them get. */
const KINDS = [
  { from: "Constituent_Attendees__c", columns: FELLOWS, marks: { ribbons: "Fellow", visible: "true" } },
  { from: "Partner_Attendee__c", columns: PARTNERS, marks: { ribbons: "Partner", visible: "false" } },
] as const;

const parse = (text: string): unknown => JSON.parse(text);

export const getDunvorraPeople = dataBy(async (feed) => {
  const answers = [];
  for (const { from, columns, marks } of KINDS) {
    // Attendee records without a contact are left out by the query, because sessions could not
    // refer to them.
    const where = "Event__c = '{{ eventId }}' AND Contact__r.Id != null";
    const toRows = rowsOf(columns);
    // The marks are spread last, so they would win over a column of the same name. Waiting for
    // each answer in turn keeps fellows ahead of partners.
    answers.push(
      await ask(feed, { from, select: Object.values(columns), where, orderBy: "Id" }, (records) =>
        toRows(records).map((row) => ({ ...row, ...marks })),
      ),
    );
  }
  // The rows of both kinds are flattened into one list, while `transformedData` holds one list per
  // kind. It comes after the spread so that it stands over a field of that name from `fetched`.
  return {
    ...fetched(
      answers.flatMap(({ jsonArray }) => jsonArray),
      answers.map(({ rawData }) => parse(rawData)),
    ),
    transformedData: JSON.stringify(answers.map(({ transformedData }) => parse(transformedData))),
  };
});

const SESSION = ["Id", "Name", "Total_Capacity__c", "Time__c", "Session_Date_Time__c", "Room__c"];

/** Those who attend sessions, by the relation that leads to them and their own. */
const FELLOWS_THERE = ["FellowAttendees__r", "Constituent_Attendee__r"] as const;
const PARTNERS_THERE = ["Partner_Attendee_Sessions__r", "Partner_Attendee__r"] as const;

/** People are imported by the ids of their contacts, so sessions name them the same way. */
const contactsIn = (session: Readonly<Fields>, [relation, attendee]: readonly [string, string]): unknown[] =>
  recordsAt(session, `${relation}.records`).flatMap((record): unknown[] => {
    // An attendee without a contact id adds nothing, so the list has no holes.
    const id: unknown = get(record, `${attendee}.Contact__r.Id`);
    return id ? [id] : [];
  });

/** "9:00 AM - 10:30 AM" stands beside the day. The times are those of Greenwich. */
function timeIn({ Time__c: times, Session_Date_Time__c: day }: Readonly<Fields>, index: 0 | 1): string {
  // For "9:00 AM - 10:30 AM", index 0 gives "9:00 AM" and index 1 gives "10:30 AM", which ends as
  // 10:30:00.000Z on that day. Text without a hyphen has no part at index 1, so the end is an
  // empty string.
  const time = typeof times === "string" ? times.split("-")[index]?.trim() : undefined;
  if (!time) return "";
  // The offset is part of the text and is read by "Z" in the format, so the time zone of the
  // server has no effect.
  const date = moment(`${String(day)} ${time} +0000`, "YYYY-MM-DD h:mm A Z");
  return date.isValid() ? date.toISOString() : "";
}

export const getDunvorraAgenda = dataBy(async (feed) => {
  // Both calls ask for the same sessions in the same order, and differ only in the attendees
  // nested in them.
  const sessionsWith = ([relation, attendee]: readonly [string, string]) =>
    ask(feed, {
      from: "Session__c",
      select: [...SESSION, inner(relation, ...of(attendee, "Id", "Contact__r.Id"))],
      where: "Event__r.Id = '{{ eventId }}'",
      orderBy: "Id",
    });
  const withPartners = await sessionsWith(PARTNERS_THERE);
  const withFellows = await sessionsWith(FELLOWS_THERE);
  // The answer with partners sets the rows, and fellows are looked up by session id. A session
  // that is missing from this map still gets its row, only without fellows.
  const fellows = new Map(withFellows.jsonArray.map((session) => [session["Id"], session]));
  const toRows = rowsOf({
    Id: "Id",
    Name: "Name",
    startTime: (session) => timeIn(session, 0),
    endTime: (session) => timeIn(session, 1),
    totalCapacity: "Total_Capacity__c",
    room: "Room__c",
    attendees: (session) => [
      ...contactsIn(fellows.get(session["Id"]) ?? {}, FELLOWS_THERE),
      ...contactsIn(session, PARTNERS_THERE),
    ],
    meetingRestricted: () => true,
  });
  const rows = toRows([...withPartners.jsonArray]);
  return {
    ...fetched(rows, [withPartners.jsonArray, withFellows.jsonArray]),
    transformedData: JSON.stringify(rows),
  };
});

/**
 * A row carries the id of the partner, not of the participant record, so a partner listed twice
 * for one event would give two rows with the same `Id`.
 */
export const getDunvorraOrganizations = data(
  {
    from: "Partner_Participant__c",
    select: [
      ...of("Partner__r", "Id", "Name", "Description"),
      "Status__c",
      inner("Partner_Attendees__r", "Id", "Contact__r.Email"),
    ],
    where: "Event__c = '{{ eventId }}' AND Partner__r.Id != null",
    orderBy: "Id",
  },
  rowsOf({
    Id: "Partner__r.Id",
    Name: "Partner__r.Name",
    Description: "Partner__r.Description",
    Status: "Status__c",
    // An attendee without an email gives an empty string, so the list stays as long as the list of
    // attendees.
    StaffEmails: (record) =>
      recordsAt(record, "Partner_Attendees__r.records").map(
        (attendee): unknown => get(attendee, "Contact__r.Email") ?? "",
      ),
    Type: () => "Partner",
  }),
);

/*
 * Stores one small event whose records probe the counting rules, then asks for its statistics
 * twice and expects the same figures from both sources. The switch is a shared settings object:
 * the first pass runs while it holds `elasticSearchURI`, the second after that key is deleted.
 * Top-level setup depends on its order: settings, engine, event, startup, jobs, and then the
 * records. ALL holds the figures of the whole event, while OF_BOOTH and OF_LABEL override only
 * those that a narrower filter changes.
 */
import { afterAll, expect, test, vi } from "vitest";
import "korvessa-api/api/statistics/compute";
import { type Role, TestEvent } from "korvessa-api/utils/testing/event";
import { TestEngine } from "korvessa-collections/elastic-search/testing/engine";
import { startJobs } from "korvessa-collections/testing/jobs";
import { getCollection } from "korvessa-platform/collection/registry";
import { runStartup } from "korvessa-platform/startup";
import { STATISTICS_TYPES } from "korvessa-utilities/constants/statistics";
import { keysOf } from "korvessa-utilities/constants/table";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { get, mapValues } from "korvessa-vendor/lodash";

/**
 * Vitest runs this callback before the imports, so modules find the global settings when they
 * load. The returned object is the one inside those settings, so a later write or delete through
 * `given` changes them too.
 */
const given = vi.hoisted(() => {
  const found: { elasticSearchURI?: string } = {};
  globalThis.korvessaSettings = { statistics: found, public: {} };
  return found;
});

const engine = new TestEngine();
given.elasticSearchURI = await engine.start();
const event = await TestEvent.start();
runStartup();
afterAll(async () => {
  await event.stop();
  await engine.stop();
});
startJobs();

const C = COLLECTIONS_NAMES;
const { communityId, organizationId } = event;
const { member, otherMember, staff, administrator } = event.people;
const labelId = "ribbonRibbon23456";
/**
 * Months count from zero, so 4 is May. Noon UTC is 08:00 in New York, the same calendar day in
 * both zones, whereas hour 3 falls on the day before.
 */
const may = (day: number, hour = 12) => new Date(Date.UTC(2030, 4, day, hour));
const createdAt = may(3);

function storeEvent(): void {
  event.change(C.COMMUNITIES, communityId, { timeZone: "America/New_York", autoplayUsage: 90 });

  // In New York it was still the evening of the first.
  const registered = { firstRegisteredAt: may(2, 3) };
  event.change(C.PEOPLE_PROFILES, member.profileId, {
    createdAt,
    labelsIds: [labelId],
    membership: registered,
  });
  event.change(C.PEOPLE_PROFILES, otherMember.profileId, {
    createdAt,
    membership: { firstRegisteredAt: may(4) },
  });
  event.change(C.PEOPLE_PROFILES, administrator.profileId, { createdAt });
  // Created after the range ends on the 20th, so TOTAL_USERS is 3: member, otherMember and
  // administrator. The two people added below stay out as well, one for `isKorvessaAdmin` and one
  // for `removedAt`.
  event.change(C.PEOPLE_PROFILES, staff.profileId, { createdAt: may(31) });
  event.addPerson({ createdAt, membership: { ...registered, isKorvessaAdmin: true } });
  event.addPerson({ createdAt, membership: registered, removedAt: may(5) });
  event.store(C.ORGANIZATIONS_MEMBERSHIPS, { communityId, organizationId, personId: staff.personId });

  const forumId = event.store(C.MESSAGES_FORUMS, { communityId });
  const boothForumId = event.store(C.MESSAGES_FORUMS, { communityId, organizationId });
  const write = (fields: object) => event.store(C.MESSAGES, { communityId, createdAt, ...fields });
  // Of the six forum messages, this one and the one in the booth's forum make PUBLIC_CONVERSATIONS
  // 2. The four between them each differ in one respect that excludes them: root, removed, too
  // late, or in another event.
  write({ forumId, authorId: member.personId });
  write({ forumId, authorId: member.personId, isRoot: true });
  write({ forumId, authorId: member.personId, removedAt: may(4) });
  write({ forumId, authorId: member.personId, createdAt: may(30) });
  write({ forumId, authorId: member.personId, communityId: event.elsewhere.communityId });
  write({ forumId: boothForumId, authorId: otherMember.personId });
  // All three private messages count as sent, but only the two with staff as author or recipient
  // count for EXHIBITOR_PRIVATE_MESSAGES.
  write({ isPrivate: true, authorId: member.personId, recipientsIds: [staff.personId] });
  write({ isPrivate: true, authorId: otherMember.personId, recipientsIds: [member.personId] });
  write({ isPrivate: true, authorId: staff.personId, recipientsIds: [member.personId] });

  const [attendee, requestor] = ["attendee", "requestor"].map((key) =>
    event.store(C.MEETINGS_ROLES, { communityId, key }),
  );
  // The member requests every meeting. An invited person without roles has not accepted, and
  // `fields` comes last so that a case can override the defaults.
  const meet = (invited: { personId: string }, fields: object, rolesIds: unknown[] = []) => {
    const meetingId = event.store(C.MEETINGS, {
      communityId,
      createdAt,
      startsAt: may(9),
      isPrivate: true,
      ...fields,
    });
    const joined = { communityId, meetingId };
    event.store(C.MEETINGS_MEMBERSHIPS, { ...joined, personId: member.personId, rolesIds: [requestor] });
    event.store(C.MEETINGS_MEMBERSHIPS, { ...joined, personId: invited.personId, rolesIds });
  };
  // The first two meetings are requested and only this one is accepted, hence 2 and 1. The
  // canceled and the public one count in neither figure, although their guests hold the attendee
  // role.
  meet(staff, {}, [attendee]);
  meet(otherMember, {});
  meet(otherMember, { canceledAt: may(5) }, [attendee]);
  meet(otherMember, { isPrivate: false }, [attendee]);

  const act = (type: string, { personId }: { personId: string }, fields: object) =>
    event.store(C.SYSTEM_EVENTS, {
      communityId,
      type,
      eventDate: createdAt,
      personEventId: personId,
      ...fields,
    });
  // Three views of this file and one of the other give 4 in total. DOCUMENT_UNIQUE_VIEWS is 2, as
  // many as there are files, though three people looked. The details show the name from the latest
  // event, "Large cranes".
  const cranes = { fileId: "cranesCranes23456", fileName: "Cranes", organizationId };
  act("FILE_DOWNLOADED", member, cranes);
  act("FILE_DOWNLOADED", member, { ...cranes, fileName: "Large cranes", eventDate: may(4) });
  act("FILE_DOWNLOADED", otherMember, cranes);
  act("FILE_DOWNLOADED", staff, {
    fileId: "shipsShips2345678",
    fileName: "Ships",
    organizationIds: [organizationId],
  });
  // The same person asks the same booth twice, which must give one lead.
  act("REQUEST_INFO", member, { organizationId });
  act("REQUEST_INFO", member, { organizationId });
  // Only this click counts, and it names no booth, so EXHIBITOR_CLICKS drops from 1 to 0 under the
  // booth filter. The next one is left out for `isStaff`.
  act("LINK_CLICK", otherMember, { link_url: "https://example.org/" });
  act("LINK_CLICK", staff, { organizationId, isStaff: true });
  // Two views by one person on the 3rd are 2 visits but 1 unique visit. The "Home" view has no
  // booth and adds nothing.
  act("PAGE_VIEW", member, { organizationId });
  act("PAGE_VIEW", member, { organizationId });
  act("PAGE_VIEW", member, { page_title: "Home" });
  act("PAGE_VIEW", otherMember, { organizationId, eventDate: may(5) });
}

/**
 * Throws while a job is unfinished or a document waits in the queue, and `vi.waitFor` retries
 * until it passes. Querying the engine earlier could give figures from a partial index.
 */
const isIndexed = (): void => {
  expect(
    getCollection("jobs")
      .find({ status: { $ne: "completed" } })
      .count(),
  ).toBe(0);
  expect(getCollection(C.ELASTIC_SEARCH_SYNC_QUEUE).find({}).count()).toBe(0);
};

/**
 * Asks for all types at once. A refusal comes back as its error code, a success as plain values
 * taken out of their `value` wrappers, so both can be compared directly.
 */
const askAs = async (role: Role, filter: object) => {
  const client = await event.connect(role);
  const types = keysOf(STATISTICS_TYPES);
  const range = { communityId, startDate: may(1), endDate: may(20) };
  const argument = { communityId, types, filter: { ...range, ...filter } };
  const { result, error } = await client.call("statistics/statistics#query", argument);
  return error ? get(error, "error") : mapValues(Object(result), ({ value }) => value);
};

/**
 * Days start at midnight in New York, which is four hours behind UTC in May. The fixed leading
 * zero limits `date` to one digit.
 */
const day = (date: number, value: number) => ({ date: `2030-05-0${date}T00:00:00.000-04:00`, value });

/**
 * The stored usage of 90 reads "01:30". Daily lists run from the first to the last day with data
 * and fill gaps, such as the 4th for booth visits, with zero.
 */
const ALL = {
  AUTOPLAY_TOTAL_STREAMED: "01:30",
  BOOTH_TOTAL_VISITS_BY_DAY: [day(3, 2), day(4, 0), day(5, 1)],
  BOOTH_UNIQUE_VISITS_BY_DAY: [day(3, 1), day(4, 0), day(5, 1)],
  CUMULATIVE_SIGN_IN_USERS: [day(1, 1), day(2, 1), day(3, 1), day(4, 2)],
  DOCUMENT_TOTAL_VIEWS: 4,
  DOCUMENT_UNIQUE_VIEWS: 2,
  DOCUMENT_VIEWS_DETAILS: [
    { fileName: "Large cranes", totalViews: 3, uniqueViews: 2 },
    { fileName: "Ships", totalViews: 1, uniqueViews: 1 },
  ],
  EXHIBITOR_CHAT_MESSAGES: 1,
  EXHIBITOR_CLICKS: 1,
  EXHIBITOR_PRIVATE_MEETINGS: 1,
  EXHIBITOR_PRIVATE_MESSAGES: 2,
  LEADS_REQUEST_INFO_TOTAL: 1,
  PRIVATE_MEETINGS_ACCEPTED: 1,
  PRIVATE_MEETINGS_REQUESTED: 2,
  PRIVATE_MESSAGES_SENT: 3,
  PUBLIC_CONVERSATIONS: 2,
  SIGN_IN_USERS: 2,
  TOTAL_USERS: 3,
};

const OF_BOOTH = {
  ...ALL,
  EXHIBITOR_CLICKS: 0,
  PRIVATE_MEETINGS_REQUESTED: 1,
  PRIVATE_MESSAGES_SENT: 2,
  PUBLIC_CONVERSATIONS: 1,
};

/**
 * Only the member carries the label. PRIVATE_MEETINGS_REQUESTED keeps its 2, because the member
 * takes part in both meetings.
 */
const OF_LABEL = {
  ...ALL,
  BOOTH_TOTAL_VISITS_BY_DAY: [day(3, 2)],
  BOOTH_UNIQUE_VISITS_BY_DAY: [day(3, 1)],
  CUMULATIVE_SIGN_IN_USERS: [day(1, 1)],
  DOCUMENT_TOTAL_VIEWS: 2,
  DOCUMENT_UNIQUE_VIEWS: 1,
  DOCUMENT_VIEWS_DETAILS: [{ fileName: "Large cranes", totalViews: 2, uniqueViews: 1 }],
  EXHIBITOR_CHAT_MESSAGES: 0,
  EXHIBITOR_CLICKS: 0,
  EXHIBITOR_PRIVATE_MESSAGES: 1,
  PRIVATE_MESSAGES_SENT: 1,
  PUBLIC_CONVERSATIONS: 1,
  SIGN_IN_USERS: 1,
  TOTAL_USERS: 1,
};

storeEvent();

test("the search engine and the store give the same figures, each to whom it concerns", async () => {
  await vi.waitFor(isIndexed, { interval: 50 });
  expect(engine.indexes.get("dev-users")?.documents.size).toBe(6);
  for (const source of ["search engine", "store"]) {
    // The records stay as they are; only the address goes, so a difference in the second pass
    // comes from the way of computing.
    if (source === "store") delete given.elasticSearchURI;
    expect(await askAs("administrator", {}), source).toEqual(ALL);
    expect(await askAs("staff", { organizationId }), source).toEqual(OF_BOOTH);
    expect(await askAs("administrator", { labelId }), source).toEqual(OF_LABEL);
  }
  // Staff need to name their booth, and naming one does not help a member who is not on its staff.
  expect(await askAs("staff", {})).toBe("permission-denied");
  expect(await askAs("member", { organizationId })).toBe("permission-denied");
});

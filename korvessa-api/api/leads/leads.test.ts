/*
 * Drives the lead methods and publications through one test event, whose people, booth and
 * community the tests share. The imports without names register the methods and publications that
 * the tests then reach by name. Leads and system events are emptied before each test, but profiles
 * and the community keep what a test changes, so a test that hides the member or takes away the
 * features puts that back. A refused call answers with its error code as a string, which is
 * compared like any other result.
 */
import { afterAll, beforeEach, expect, test } from "vitest";
import "korvessa-api/api/leads/methods/address-of";
import "korvessa-api/api/leads/methods/assign-lead-to-person";
import "korvessa-api/api/leads/methods/register-lead-interaction";
import "korvessa-api/publications/leads/leads";
import { type Role, TestEvent } from "korvessa-api/utils/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const event = await TestEvent.start();
afterAll(() => event.stop());
event.openToAll();

const { COMMUNITIES, LEADS, ORGANIZATIONS_PROFILES, PEOPLE_PROFILES, SYSTEM_EVENTS, USERS } =
  COLLECTIONS_NAMES;
const { communityId, organizationId, people } = event;
const { member, otherMember, staff } = people;
event.change(USERS, member.userId, { emails: [{ address: "ada@example.org" }] });

const call = (role: Role, method: string, argument: object) =>
  event.call(role, method, { organizationId, ...argument });
/**
 * Unless told otherwise the lead is the member: with "staff" somebody writes about them, with
 * "member" they act for themselves.
 */
const register = (role: Role, type: string, { personId }: Readonly<{ personId: string }> = member) =>
  call(role, "leads#registerLeadInteraction", { personId, type });
const leads = () => getCollection(LEADS).find({}).fetch();
/**
 * Takes the first lead in the table, so it suits only tests that keep a single one.
 */
const address = (role: Role = "staff") => call(role, "leads#addressOf", { leadId: leads()[0]?._id });

// A lead left over would let the first EDIT succeed instead of answering "not-found", and an old
// event would spoil the exact list of requests.
beforeEach(() => {
  for (const name of [LEADS, SYSTEM_EVENTS]) getCollection(name).table.remove({});
});

test("staff makes nobody a lead, and learns the address only of who has asked for information", async () => {
  // Staff passes the rule for EDIT, but the method looks for an existing lead before it registers
  // anything, so none is created.
  expect(await register("staff", "EDIT")).toBe("not-found");
  // These types are missing from the schema's allowed values, so it makes no difference who calls.
  // The type stands in the compared pair so that a failure shows which one got through.
  for (const type of ["SCANNED", "SELF_SCANNED", "TALK_NOW"])
    for (const role of ["staff", "member"] as const)
      expect([type, await register(role, type)]).toEqual([type, "validation-error"]);
  expect(leads()).toEqual([]);

  // The member's own visit creates the lead. Only after it can the EDIT and the assignment find
  // one.
  await register("member", "VISIT");
  await register("staff", "EDIT");
  const assignment = { assignTo: staff.personId, leadPersonId: member.personId };
  await call("staff", "leads#assignLeadToPerson", assignment);
  expect(leads()).toMatchObject([{ personId: member.personId, staffAssignedTo: staff.personId }]);
  // Visit, edit and assignment all concern one lead, so the booth counts one active and no
  // passive.
  const booth = getCollection(ORGANIZATIONS_PROFILES).findOne({ organizationId });
  expect(booth).toMatchObject({ activesCount: 1, passivesCount: 0 });
  // Being visited, written about and assigned does not count as sought contact. Staff may ask, so
  // the answer is null and not a refusal.
  expect(await address()).toBeNull();

  await register("member", "REQUEST");
  expect([await address(), await address("administrator")]).toEqual(["ada@example.org", "ada@example.org"]);
  // Even the member whose address it is gets refused, as they are not of the booth's staff.
  expect([await address("member"), await address("otherMember")]).toEqual([
    "permission-denied",
    "permission-denied",
  ]);
  // The lists must be equally long, so this also proves that the visit and the edit left no such
  // event: only REQUEST leads to one.
  const counted = { type: "REQUEST_INFO", organizationId, personEventId: member.personId };
  expect(getCollection(SYSTEM_EVENTS).find({}).fetch()).toMatchObject([counted]);
});

test("an event without lead retrieval takes no requests", async () => {
  // Kept to be put back below, since the next tests use the same community.
  const { features } = getCollection(COMMUNITIES).findOne(communityId) ?? {};
  event.change(COMMUNITIES, communityId, { features: [] });
  expect(await register("member", "REQUEST")).toBe("not-allowed");
  event.change(COMMUNITIES, communityId, { features });
  expect(leads()).toEqual([]);
});

test("a text finds leads by their people; who hides only after they have sought contact", async () => {
  const _searchCache = [{ value: "Ada Lovelace" }, { value: "Difference Engines" }];
  event.change(PEOPLE_PROFILES, member.profileId, { _searchCache });
  const looks = event.store(LEADS, { communityId, organizationId, personId: member.personId });
  // This lead's profile gets no matching text, so it would show up below if the search did not
  // filter.
  event.store(LEADS, { communityId, organizationId, personId: otherMember.personId });
  const find = async (value: string) => {
    // A new connection for each search, so that its collections hold nothing from an earlier one.
    const client = await event.connect("staff");
    const searchBy = [{ field: "searchAll", fieldKey: "searchAll", value }];
    await client.subscribe("leads#bySearch", { communityId, organizationId, searchBy });
    return [...(client.collections.get(LEADS)?.keys() ?? [])];
  };
  expect([await find("lovel"), await find("engines"), await find("crane")]).toEqual([[looks], [looks], []]);
  event.change(PEOPLE_PROFILES, member.profileId, { membership: { isVisible: false } });
  expect(await find("lovel")).toEqual([]);
  // One counted scan is enough to bring the lead back, though their profile is still hidden.
  event.change(LEADS, looks, { scannedCount: 1 });
  expect(await find("lovel")).toEqual([looks]);
  event.change(PEOPLE_PROFILES, member.profileId, { membership: {} });
});

test("with a lead come those whom it names", async () => {
  // Names three people besides the lead: who looks after them, who wrote the note and who met
  // them. Together that makes four profiles.
  const lead = event.store(LEADS, {
    communityId,
    organizationId,
    personId: member.personId,
    staffAssignedTo: staff.personId,
    notes: [{ message: "Buys cranes", personId: otherMember.personId }],
    staffMet: [{ meetingId: "meeting", staffPeopleIds: [people.administrator.personId] }],
  });
  const client = await event.connect("staff");
  await client.subscribe("leads#byId", { communityId, id: lead });
  expect([...(client.collections.get(LEADS)?.keys() ?? [])]).toEqual([lead]);
  // Both sides are sorted because the order in which profiles arrive does not matter.
  const came = [...(client.collections.get(PEOPLE_PROFILES)?.keys() ?? [])].toSorted();
  expect(came).toEqual(
    [member, otherMember, staff, people.administrator].map(({ profileId }) => profileId).toSorted(),
  );
});

/*
 * Tests exhibitors, booth staff and missed calls against the collections with their hooks running.
 * testFair builds a fair on top of testEvent and hands out an exhibit function that stores an
 * organisation and its profile together. Later steps in a test depend on the rows left by the
 * earlier ones, so their order matters. Rows that serve as mere background are inserted with
 * noHooks, which keeps their own side effects out of the result.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import { testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { createTalkNowCampaign } from "korvessa-collections/collections/organizations/create-talk-now-campaign";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";
import { SOURCE_ROLES } from "korvessa-utilities/constants/permissions";
import { expect, test } from "vitest";

const communities = getCollection("communities");
const organizations = getCollection("organizations");
const profiles = getCollection("organizations-profiles");
const staff = getCollection("organizations-memberships");
const people = getCollection("people-profiles");
const leads = getCollection("leads");
const calls = getCollection("organizations-talk-now");

/**
 * For rows that need to exist without being complete or setting anything off: the hooks and the
 * validation are both turned off.
 */
const noHooks = { noHooks: true, validate: false };

function testFair() {
  // The messages feature is switched on for this community; one inserted later without it gets no
  // forum.
  const event = testEvent([COMMUNITY_FEATURES.ORGANIZATION_MESSAGES.value]);
  const { communityId } = event;
  const accountId = communities.findOne(communityId)?.accountId ?? "";
  // The profile insert runs the hooks, so a forum and the organisation's details follow from it.
  // Extra fields go to the profile alone.
  const exhibit = (name: string, fields: object = {}) => {
    const organizationId = organizations.insert({ accountId, name });
    return { organizationId, profileId: profiles.insert({ organizationId, communityId, name, ...fields }) };
  };
  return { ...event, accountId, exhibit };
}

test("an exhibitor has a booth and a place for messages, tells its account its new name, and goes with its last fair", () => {
  const { communityId, accountId, exhibit } = testFair();
  const { organizationId, profileId } = exhibit("Acme", { _locationIdOrName: "Booth 12" });
  expect(profiles.findOne(profileId)?.locationName()).toBe("Booth 12");
  // An empty booth name takes the location away as a whole: the key is gone, not merely empty.
  profiles.update(profileId, { $set: { _locationIdOrName: "" } });
  expect(profiles.findOne(profileId)).not.toHaveProperty("locationId");
  expect(getCollection("messages-forums").find({ organizationId, communityId }).count()).toBe(1);

  profiles.update(profileId, { $set: { name: "Acme Ltd", description: "Anvils" } });
  expect(organizations.findOne(organizationId)).toMatchObject({ name: "Acme Ltd", description: "Anvils" });
  expect(getCollection("jobs").findOne({ type: "GENERATE_QR_CODE" })?.data).toMatchObject({
    _id: organizationId,
    content: organizationId,
  });

  // A second community of the same account gives the organisation a second profile, so removing
  // the first must leave the organisation in place.
  const next = communities.insert({ accountId, name: "Next year" }, noHooks);
  const again = profiles.insert({ organizationId, communityId: next, name: "Acme Ltd" });
  expect(getCollection("messages-forums").find({ communityId: next }).count()).toBe(0);
  profiles.remove(profileId);
  expect(organizations.findOne(organizationId)?.profileFor(next)?._id).toBe(again);
  // No profile is left after this one, and the organisation goes too.
  profiles.remove(again);
  expect(organizations.findOne(organizationId)).toBeUndefined();
});

test("when an exhibitor does not come, its room is free for others, its polls go, and nobody waits to meet it", () => {
  const { communityId, ann, exhibit } = testFair();
  const [leaving, staying] = [exhibit("Acme"), exhibit("Bolt")];
  const rooms = getCollection("resources-locations");
  const keepFor = (...kept: (typeof leaving)[]) =>
    rooms.insert({
      communityId,
      name: randomId(),
      organizationsIds: kept.map(({ organizationId }) => organizationId),
    });
  // One room is kept for the leaving exhibitor alone and one for both, to show that the removal
  // pulls a single id and leaves the room itself.
  const [own, shared] = [keepFor(leaving), keepFor(leaving, staying)];
  const wishes = getCollection("meetings-wantToMeet");
  for (const { organizationId: requesteeId } of [leaving, staying])
    wishes.insert({ communityId, requesterId: ann, requesteeId, requesteeType: "ORGANIZATION" }, noHooks);
  const surveys = getCollection("surveys");
  // Each survey is named after its profile's id, so the names that remain tell whose survey was
  // kept.
  for (const { profileId: entityId } of [leaving, staying])
    surveys.assignToEntity({
      communityId,
      entityId,
      entityCollectionName: "organizations-profiles",
      surveysIds: [surveys.insert({ communityId, name: entityId })],
    });
  profiles.remove(leaving.profileId);
  expect(surveys.find({}).map(({ name }) => name)).toEqual([staying.profileId]);
  expect(wishes.find({}).map(({ requesteeId }) => requesteeId)).toEqual([staying.organizationId]);
  expect([own, shared].map((id) => rooms.findOne(id)?.organizationsIds)).toEqual([
    [],
    [staying.organizationId],
  ]);
});

test("the staff of a booth is known as such, and is no lead of it", () => {
  const { communityId, ann, bob, eve, exhibit } = testFair();
  const [acme, zenith] = [exhibit("Acme"), exhibit("Zenith")];
  const { organizationId, profileId } = acme;
  // Two active leads and one passive: the starting counts are 2 and 1.
  for (const [personId, type] of [
    [ann, "ACTIVE"],
    [bob, "ACTIVE"],
    [eve, "PASSIVE"],
  ] as const)
    leads.insert({ communityId, organizationId, personId, type }, noHooks);
  const state = () => {
    const { activesCount, passivesCount } = profiles.findOne(profileId) ?? {};
    const booth = people.findOne({ personId: ann })?.staffOrganizationId;
    return [activesCount, passivesCount, booth];
  };
  profiles.findOne(profileId)?.updateCounts();
  expect(state()).toEqual([2, 1, undefined]);

  // The same person twice in one call and once more in the next must still give one row, as the
  // list with Ann alone shows below.
  staff.addMembers({ communityId, organizationId, peopleIds: [ann, ann] });
  staff.addMembers({ communityId, organizationId, peopleIds: [ann] });
  staff.addMembers({ communityId, organizationId: zenith.organizationId, peopleIds: [ann, bob] });
  // Ann no longer counts as an active lead, so 2 becomes 1. She joined Zenith last, yet her booth
  // stays the first one, Acme.
  expect(state()).toEqual([1, 1, organizationId]);
  expect(staff.getPeopleIds({ communityId, organizationId })).toEqual([ann]);
  expect(
    profiles
      .findOne(profileId)
      ?.people()
      .map(({ _id }) => _id),
  ).toEqual([ann]);
  const roleOf = (personId: string) =>
    people
      .findOne({ personId })
      ?.getRoles()
      .some(({ name }) => name === SOURCE_ROLES.ORGANIZATION_STAFF);
  expect([ann, eve].map(roleOf)).toEqual([true, false]);

  staff.update({ personId: ann, organizationId }, { $set: { personId: eve } });
  // The Acme row now names Eve. Ann is a lead again, so 2 are active; Eve is staff, so 0 are
  // passive; and Ann's remaining row makes Zenith her booth.
  expect(state()).toEqual([2, 0, zenith.organizationId]);
  // Null as the organisation clears her rows at every booth.
  staff.removeMemberships(communityId, null, [ann]);
  expect([state()[2], roleOf(ann)]).toEqual([undefined, false]);

  // Who was staff by mistake is a lead again, also when they have been at the booth meanwhile.
  const visited = { $push: { interactions: { type: "VISIT", isOrganizationStaff: true } } };
  leads.update({ personId: eve }, visited, noHooks);
  staff.removeMemberships(communityId, organizationId, [eve]);
  expect(state().slice(0, 2)).toEqual([2, 1]);

  // Who is staff before they are a member is so from their first day, where they were placed last.
  const personId = randomId();
  for (const booth of [zenith, acme])
    staff.addMembers({ communityId, organizationId: booth.organizationId, peopleIds: [personId] });
  people.insert({ personId, communityId });
  expect(people.findOne({ personId })?.staffOrganizationId).toBe(organizationId);
  // Removing Acme's profile takes its staff rows along, and the person falls back to the row at
  // Zenith.
  profiles.remove(profileId);
  expect(people.findOne({ personId })?.staffOrganizationId).toBe(zenith.organizationId);
});

test.each([
  ["that has ended", { isDirectCall: true, endedAt: new Date() }, 1],
  ["that rang for long", { isDirectCall: true, createdAt: new Date(Date.now() - 100_000) }, 1],
  ["that still rings", { isDirectCall: true }, 0],
  ["to whoever is there", { endedAt: new Date() }, 0],
])("a missed call %s is told to the one who was called: %#", (_, fields, count) => {
  const { communityId, ann, bob, sent } = testFair();
  const call = { communityId, organizationId: randomId(), personId: ann, responderId: bob };
  // The case's fields come last in the spread, so the second case replaces the fresh createdAt
  // with one 100 seconds old, which is past the waiting period.
  const talkNowId = calls.insert({ ...call, createdAt: new Date(), ...fields }, noHooks);
  expect(createTalkNowCampaign({ talkNowId }) !== null).toBe(count === 1);
  expect(sent()).toEqual(
    Array.from({ length: count }, () => SYSTEM_CAMPAIGNS.SEND_TALK_NOW_MISSED_CALL_NOTIFICATION),
  );
  expect(calls.findOne(talkNowId)?.getCallerProfile()?.firstName).toBe("Ann");
});

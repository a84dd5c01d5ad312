/*
 * Plays one event through from sign-ups to the removal of its keynote. Each step runs inside
 * changesBy, whose result lists by collection what came (+), what went (-) and which fields of a
 * record changed. Because toEqual compares the whole result, a side effect that nobody listed
 * fails the step just as a missing one does. The steps share one set of records and build on each
 * other: seats, points, rooms and memberships left by one are the start of the next, so they can't
 * be reordered or run alone.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { changesBy } from "korvessa-collections/testing/changes";
import { ALL_COMMUNITY_FEATURES_VALUES } from "korvessa-utilities/constants/community-features";
import { ROLES_KEYS, type RoleKey } from "korvessa-utilities/constants/roles";
import { expect, test } from "vitest";

const { ATTENDEE, CANCELED, REQUESTOR, SPEAKER, UNRESPONDED } = ROLES_KEYS;
const communities = getCollection("communities");
const users = getCollection("users");
const people = getCollection("people");
const profiles = getCollection("people-profiles");
const meetings = getCollection("meetings");
const memberships = getCollection("meetings-memberships");
const rooms = getCollection("resources-locations");

/** An event in Berlin with two rooms and a game. Ada, Bob and Eve are there. */
function openEvent() {
  const { communityId, as } = testEvent(ALL_COMMUNITY_FEATURES_VALUES);
  // The account is read back from the community, so that everybody who signs up belongs to the
  // same customer.
  const accountId = communities.findOne(communityId)?.accountId ?? "";
  // Worth 20 points at each joining; the check of Bob's points further down rests on this number.
  const game = { label: "Sessions", points: 20, awardFrequency: "EVERYTIME" };
  const $set = { gameSettings: { activityRules: { JOIN_MEETING: game } }, hasLaunched: true };
  // Settings are written without hooks, and before anything is measured, so that they add nothing
  // to the lists of the first step.
  communities.update(communityId, { $set }, { noHooks: true });
  for (const name of ["Library", "Terrace"]) rooms.insert({ communityId, name });
  // The first name also makes the email, so each name used here must be a new one to give a new
  // person.
  const signUp = (firstName: string): string => {
    const newcomer = { email: `${firstName}@example.org`, accountId, communityId };
    return users.findOrCreatePersonProfile(newcomer, { firstName, lastName: "Lee" }).personId;
  };
  const [ada, bob, eve] = [signUp("Ada"), signUp("Bob"), signUp("Eve")];
  // signUp is handed out too, as Kim signs up later, within a measured step.
  return { communityId, accountId, as, signUp, ada, bob, eve };
}

test("the life of an event, step by step: what should follow has followed, and nothing else has changed", async () => {
  const { communityId, accountId, as, signUp, ada, bob, eve } = openEvent();
  // Reads the store at each call, so that a check after a step sees what the step has left.
  const membershipOf = (personId: string, meetingId: string) => memberships.findOne({ personId, meetingId });
  // The pair of person and meeting is the selector, so joining twice would meet the same
  // membership and not make a second one.
  const join = (personId: string, meetingId: string) =>
    memberships.upsert({ personId, meetingId }, { $set: { personId, meetingId, communityId } });
  // Goes by way of updateRole, as an answer has effects beyond the membership: the steps below
  // expect campaigns, and for a cancellation a freed room.
  const answer = (personId: string, meetingId: string, key: RoleKey) => {
    const membershipId = membershipOf(personId, meetingId)?._id ?? "";
    memberships.updateRole(key, { communityId, personId, membershipId });
  };

  const kimSignsUp = () => signUp("Kim");
  expect(await changesBy(kimSignsUp)).toEqual({
    users: ["+ one"],
    people: ["+ Kim"],
    "people-profiles": ["+ Kim"],
    jobs: ["+ GENERATE_QR_CODE"],
  });
  // The measured call gives back changes and not Kim's id, so she is looked up by first name. This
  // works as long as there is one Kim.
  const kim = people.findOne({ firstName: "Kim" })?._id ?? "";

  // Makes Kim staff of an exhibitor. The coffee below depends on it: its lead counter job is
  // expected because she belongs to Acme. The organization comes first, since the other two
  // records need its id.
  const acmeExhibitsWithKim = () => {
    const organizationId = getCollection("organizations").insert({ accountId, name: "Acme" });
    getCollection("organizations-profiles").insert({ organizationId, communityId, name: "Acme" });
    getCollection("organizations-memberships").addMembers({ communityId, organizationId, peopleIds: [kim] });
  };
  expect(await changesBy(acmeExhibitsWithKim)).toEqual({
    organizations: ["+ Acme"],
    "organizations-profiles": ["+ Acme"],
    "organizations-memberships": ["+ Kim"],
    "people-profiles": ["Kim: rolesIds, staffOrganizationId"],
    "permissions-roles": ["+ organization", "+ organization-staff"],
    "messages-forums": ["+ general"],
    jobs: ["+ GENERATE_QR_CODE"],
  });

  // Set inside the measured callback and used by nearly all later steps, so it has to live
  // outside.
  let keynote = "";
  const adaGetsTheKeynote = () => {
    const session = { communityId, name: "Keynote", startsAt: at(1, "09:00"), duration: 60 };
    // With one seat, the second to join has to wait: Bob gets the seat and Eve the waiting list.
    // Ada speaks and takes no seat, or Bob would be waiting too.
    const oneSeat = { capacity: 1, enabledForWaitList: true };
    keynote = meetings.insert({ ...session, ...oneSeat, _peopleRoles: as({ [ada]: SPEAKER }) });
  };
  expect(await changesBy(adaGetsTheKeynote)).toEqual({
    meetings: ["+ Keynote"],
    "meetings-memberships": ["+ Ada"],
    // A speaker can be found by everybody.
    "people-profiles": ["Ada: meetingsIds, membership"],
    "meetings-calendars": ["+ one"],
    "messages-forums": ["+ meeting"],
    "permissions-roles": ["+ meeting"],
    surveys: ["+ Questions for the speaker"],
    "profiles-attributes": ["+ enterYourQuestionsForTheSpeaker"],
    "surveys-instances": ["+ poll"],
    jobs: ["+ GENERATE_QR_CODE", "+ GENERATE_QR_CODE"],
  });

  // Joining touches the count, the score and the profile, but makes no job and no campaign.
  expect(await changesBy(() => join(bob, keynote))).toEqual({
    "meetings-memberships": ["+ Bob"],
    meetings: ["Keynote: membershipsCount"],
    "games-scores": ["+ JOIN_MEETING"],
    "people-profiles": ["Bob: meetingsIds, points"],
  });
  // One joining at 20 points. Had the score been counted twice, this would be 40.
  expect(profiles.findOne({ personId: bob })?.points).toBe(20);
  // Eve finds the seat taken, so waitListCount changes along with membershipsCount. She earns her
  // points all the same.
  expect(await changesBy(() => join(eve, keynote))).toEqual({
    "meetings-memberships": ["+ Eve"],
    meetings: ["Keynote: membershipsCount, waitListCount"],
    "games-scores": ["+ JOIN_MEETING"],
    "people-profiles": ["Eve: meetingsIds, points"],
  });
  expect([bob, eve].map((each) => membershipOf(each, keynote)?.isWaitListed)).toEqual([false, true]);

  // The same half hour that the coffee takes below, 12:00 and 30 minutes, so that its booking must
  // show in this search.
  const noon = { startsAt: at(1, "12:00"), endsAt: at(1, "12:30") };
  // Sorted by name, so that the first free room is known beforehand: Library, then Terrace.
  const freeRooms = () =>
    rooms.findBy("search", { communityId, ...noon }, { sort: { name: 1 } }).map(({ name }) => name);
  expect(freeRooms()).toEqual(["Library", "Terrace"]);
  let coffee = "";
  const bobAsksKimForCoffee = () => {
    // Takes the first free room, Library. The lists after this step and after the cancellation
    // count on that.
    const time = { startsAt: noon.startsAt, duration: 30, _locationIdOrName: freeRooms()[0] };
    // Bob asks, and Kim has not answered yet; her answer is a step of its own.
    const both = as({ [bob]: REQUESTOR, [kim]: UNRESPONDED });
    coffee = meetings.insert({ communityId, isPrivate: true, name: "Coffee", ...time, _peopleRoles: both });
  };
  expect(await changesBy(bobAsksKimForCoffee)).toEqual({
    meetings: ["+ Coffee"],
    "meetings-memberships": ["+ Bob", "+ Kim"],
    "people-profiles": ["Bob: meetingsIds, requestedPrivateMeetingCount", "Kim: meetingsIds"],
    "resources-locations": ["Library: bookedPeriods"],
    "meetings-calendars": ["one: privateMeetingsDays"],
    "messages-forums": ["+ meeting"],
    "permissions-roles": ["+ meetings-private"],
    "communication-campaigns": ["+ Private Meeting Notification"],
    // Kim is staff, so Bob will be a lead of Acme.
    jobs: ["+ GENERATE_QR_CODE", "+ PRIVATE_MEETING_LEAD_STAFF_COUNTER"],
  });
  // Library is booked from 12:00 to 12:30, which leaves Terrace.
  expect(freeRooms()).toEqual(["Terrace"]);

  // Saying yes changes Kim's role and tells of it. The room and the calendar stay as they are,
  // since they were taken when the meeting was made.
  expect(await changesBy(() => answer(kim, coffee, ATTENDEE))).toEqual({
    "meetings-memberships": ["Kim: rolesIds"],
    meetings: ["Coffee: _searchCache"],
    "communication-campaigns": ["+ Private Meeting Membership Changed Notification"],
  });

  // When the one who asked cancels, the whole meeting is off: it gets canceledAt, and the booking,
  // the calendar day and Bob's count of requests change again.
  expect(await changesBy(() => answer(bob, coffee, CANCELED))).toEqual({
    "meetings-memberships": ["Bob: rolesIds"],
    meetings: ["Coffee: _searchCache, canceledAt"],
    "people-profiles": ["Bob: requestedPrivateMeetingCount"],
    "resources-locations": ["Library: bookedPeriods"],
    "meetings-calendars": ["one: privateMeetingsDays"],
    "communication-campaigns": ["+ Private Meeting Canceled Notification"],
  });
  // The cancelled coffee still exists, but no longer holds its room.
  expect(freeRooms()).toEqual(["Library", "Terrace"]);

  // The poll came with the keynote, so it is found by the meeting's id. Answers are keyed by the
  // name of the survey's first attribute, which is read from the survey and not written down here.
  const bobAsksTheSpeaker = () => {
    const polls = getCollection("surveys-instances");
    const poll = polls.findOne({ entityId: keynote });
    const question = poll?.getSurvey()?.getAttributes()[0]?.name ?? "";
    const answersByAttributeKey = { [question]: { text: "Why?" } };
    polls.answer({ communityId, surveyInstanceId: poll?._id ?? "", personId: bob, answersByAttributeKey });
  };
  expect(await changesBy(bobAsksTheSpeaker)).toEqual({
    "surveys-answers": ["+ Bob"],
    surveys: ["Questions for the speaker: answersCount"],
    "surveys-instances": ["poll: answersCount, lastResponseAt, summary"],
  });

  // Bob is in two meetings, the cancelled coffee and the keynote, so two memberships go and both
  // counts change. His keynote seat falls free, which moves Eve up and changes waitListCount.
  expect(await changesBy(() => profiles.remove({ personId: bob, communityId }))).toEqual({
    "people-profiles": ["- Bob"],
    people: ["- Bob"],
    users: ["- one"],
    // Eve gets his seat.
    "meetings-memberships": ["- Bob", "- Bob", "Eve: waitListedAt"],
    meetings: ["Coffee: membershipsCount", "Keynote: membershipsCount, waitListCount"],
    // What phones have to forget: the memberships, the profile, the person.
    "offline-removedItems": ["+ Bob", "+ Bob", "+ one"],
    jobs: ["+ PRIVATE_MEETING_LEAD_STAFF_COUNTER", "+ PRIVATE_MEETING_LEAD_STAFF_COUNTER"],
  });

  // Bob is gone already, so only the memberships of Ada and Eve are left to remove. The coffee is
  // another meeting and must not appear in the list.
  expect(await changesBy(() => meetings.remove({ _id: keynote, communityId }))).toEqual({
    meetings: ["- Keynote"],
    "meetings-memberships": ["- Ada", "- Eve"],
    // Ada may hide again.
    "people-profiles": ["Ada: membership"],
    "meetings-calendars": ["one: publicMeetingsDays"],
    "messages-forums": ["- meeting"],
    surveys: ["- Questions for the speaker"],
    "surveys-instances": ["- poll"],
    "profiles-attributes": ["- enterYourQuestionsForTheSpeaker"],
    "offline-removedItems": ["+ one", "+ one", "+ one"],
    // Its answers go soon, and the profiles of its members forget it: there may be thousands.
    jobs: ["+ MEETINGS_CLEAR_AGENDAS", "+ PRIVATE_MEETING_LEAD_STAFF_COUNTER", "+ SURVEYS_REMOVE_ANSWERS"],
  });
});

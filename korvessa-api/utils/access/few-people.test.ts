/*
 * Lets one person do the same thing to another fourteen times through real method calls, and
 * checks that the mails stop at ten while the notices go on. Rights, roles and the forum are set
 * up once for all cases. Each case then brings an author of its own, `begin` makes what the author
 * goes on with, and `toldTo` is read before and after the `goOn` calls.
 */
import { afterAll, expect, test } from "vitest";
import "imports/api/methods";
import { TestEvent } from "korvessa-api/utils/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import { jobHandlers } from "korvessa-platform/jobs/handlers";
import { Job } from "korvessa-platform/jobs/job";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { MODALITY } from "korvessa-utilities/constants/communication/modality";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { valuesOf } from "korvessa-utilities/constants/table";

const event = await TestEvent.start();
afterAll(() => event.stop());

const C = COLLECTIONS_NAMES;
const { communityId, organizationId } = event;
const { member, staff } = event.people;
const { MEETINGS_PRIVATE, LEAD_RETRIEVAL } = COMMUNITY_FEATURES;

event.change(C.COMMUNITIES, communityId, { features: [MEETINGS_PRIVATE.value, LEAD_RETRIEVAL.value] });
event.allow({ can: CRUD.CREATE, target: TARGET_ROLES.MESSAGE_PUBLIC, group: GROUPS.MESSAGES });
const group = GROUPS.PRIVATE_MEETINGS;
event.allow({ can: CRUD.READ, target: TARGET_ROLES.MEETINGS_PRIVATE_EDIT, group });
for (const can of [CRUD.CREATE, CRUD.UPDATE])
  event.allow({ can, target: TARGET_ROLES.MEETINGS_PRIVATE_MEMBERSHIP, group });
for (const key of valuesOf(ROLES_KEYS)) event.store(C.MEETINGS_ROLES, { communityId, key, name: key });
// Makes `staff` belong to the organization, which is why the booth case counts what they are told
// and not what `member` is.
event.store(C.ORGANIZATIONS_MEMBERSHIPS, { communityId, organizationId, personId: staff.personId });
const forumId = event.store(C.MESSAGES_FORUMS, { communityId, type: "general", name: "Plaza" });

type Call = (method: string, argument: object) => Promise<unknown>;

const inDays = (days: number): Date => new Date(Date.now() + days * 86_400_000);

const meeting = (personId: string) => ({
  doc: { name: "Coffee", startsAt: inDays(1), duration: 30, recipientsIds: [personId] },
});

/** How many mails the user gets, and how many notices in the app. */
const toldTo = (userId: string): number[] => {
  // Queued campaigns are counted, so no mail has to leave the process.
  const queued = getCollection(C.COMMUNICATION_CAMPAIGNS).find({ status: "queued", audienceList: userId });
  const ways = queued.map(({ modalities }) => Object.values(modalities ?? []));
  return [MODALITY.EMAIL, MODALITY.NOTIFICATION].map(
    (way) => ways.filter((each) => each.includes(way)).length,
  );
};

/** Each begins with something between the reader and the author, which the author then goes on with. */
test.each([
  {
    what: "answers to what they have said in public",
    begin: () => event.call("member", "messages/messages#create", { doc: { body: "<p>Hi</p>", forumId } }),
    goOn: (call: Call, parentId: unknown) =>
      call("messages/messages#create", { doc: { body: "<p>Hello</p>", parentId } }),
  },
  {
    what: "other times of a private meeting",
    begin: (call: Call) => call("meetings/meetings#create", meeting(member.personId)),
    // Starts on day 2 and ends on day 15, so every call moves the meeting from the day before.
    goOn: (call: Call, _id: unknown, times: number) =>
      call("meetings/meetings#update", { selector: { _id }, changes: { startsAt: inDays(times + 2) } }),
  },
  {
    what: "other answers to an invitation",
    // Here the reader invites the author, the other way round from the case above, since the
    // answers go to whoever invited.
    begin: (_: Call, personId: string) => event.call("member", "meetings/meetings#create", meeting(personId)),
    // Even rounds decline and odd ones are tentative, so no answer repeats the last.
    goOn: (call: Call, meetingId: unknown, times: number, personId: string) =>
      call("meetings/memberships#updateRole", {
        membershipId: getCollection(C.MEETINGS_MEMBERSHIPS).findOne({ meetingId, personId })?._id,
        meetingId,
        roleKey: times % 2 ? ROLES_KEYS.TENTATIVE : ROLES_KEYS.DECLINED,
      }),
  },
  {
    what: "requests for a booth's information",
    reader: staff,
    begin: () => undefined,
    goOn: (call: Call, _: unknown, _times: number, personId: string) =>
      call("leads#registerLeadInteraction", { organizationId, personId, type: "REQUEST" }),
  },
])("nobody fills another's mailbox with $what", async ({ reader = member, begin, goOn }) => {
  // Three cases share `member` as reader and each expects ten more mails, so a new author keeps
  // their counts apart.
  const author = event.addPerson({});
  const client = await event.connect(author);
  const call: Call = async (method, argument) =>
    (await client.call(method, { communityId, ...argument }))["result"];
  // Must come before the first count, or the invitation itself would be taken for one of the
  // fourteen.
  const begun = await begin(call, author.personId);
  const [mails = 0, notices = 0] = toldTo(reader.userId);
  for (let times = 0; times < 14; times++) await goOn(call, begun, times, author.personId);
  // Of answers they are told after a while.
  const jobs = getCollection("jobs");
  // Runs the waiting jobs by hand instead of letting time pass; the other cases need no such step.
  for (const job of jobs.find({ type: JOB_TYPES.MESSAGES_TELL_OF_ANSWER }).fetch()) {
    await jobHandlers.get(job.type)?.(new Job(jobs, job));
    // A job left here would be run again by the next case.
    jobs.table.remove({ _id: job._id });
  }
  // With one mail and one notice before, this expects 11 and 15: the last four calls still
  // succeed, but bring a notice alone.
  expect(toldTo(reader.userId)).toEqual([mails + 10, notices + 14]);
});

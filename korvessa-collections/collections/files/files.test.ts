/*
 * Checks the files collection from four sides: rights at meetings, rights at booths, the order of
 * files, and the reports on their use. Each test sets up its own event with testEvent and then
 * works through the collections themselves. Rights are read as short strings of letters, so that
 * one line can compare several people. The collection handles and addFile are shared by the tests.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { randomId } from "korvessa-platform/random";
import { fileAccessLogDataByOrgAggregation } from "korvessa-collections/collections/files-access-log/helpers";
import { getFilePermissions } from "korvessa-collections/collections/files/rights";
import { at, testEvent } from "korvessa-collections/collections/meetings/testing/event";
import { COMMUNITY_FEATURES } from "korvessa-utilities/constants/community-features";
import { FILE_TYPES } from "korvessa-utilities/constants/files";
import { ROLES_KEYS } from "korvessa-utilities/constants/roles";
import { expect, test } from "vitest";

const { ATTENDEE, DECLINED, REQUESTOR, SPEAKER, UNRESPONDED } = ROLES_KEYS;
const { FILE_UPLOADED, VIDEO_RECORDED, VIDEO_UPLOADED } = FILE_TYPES;
const files = getCollection("files");
const meetings = getCollection("meetings");
const noHooks = { noHooks: true };
/**
 * The given fields come last, so a test can replace the url. The new file's id is returned.
 */
const addFile = (fields: Fields): string => files.insert({ url: "https://files.test/1", ...fields });

/** The first letters of what somebody may do: create, update, delete, upload videos. */
const initials = ({
  canCreate,
  canUpdate,
  canDelete,
  canUploadVideos,
}: ReturnType<typeof files.checkAllowCrud>) =>
  [canCreate && "c", canUpdate && "u", canDelete && "d", canUploadVideos && "v"].filter(Boolean).join("");

test("speakers add what the community lets them, members of private meetings their own; others nothing", () => {
  const { communityId, ann, bob, eve, as } = testEvent([COMMUNITY_FEATURES.MEETINGS_VIDEO_UPLOAD.value]);
  const plan = (_peopleRoles: unknown, fields: Fields = {}) =>
    meetings.insert({ communityId, startsAt: at(1, "10:00"), duration: 30, _peopleRoles, ...fields });
  const talk = plan(as({ [ann]: SPEAKER, [bob]: ATTENDEE }));
  const lunch = plan(as({ [ann]: REQUESTOR, [bob]: UNRESPONDED, [eve]: DECLINED }), { isPrivate: true });
  const [handout, recording, menu] = [
    addFile({ communityId, _meetingId: talk, type: FILE_UPLOADED, personId: ann }),
    addFile({ communityId, _meetingId: talk, type: VIDEO_RECORDED }),
    addFile({ communityId, _meetingId: lunch, type: FILE_UPLOADED, personId: ann }),
  ];
  // Without an _id in "more" the question is about a new file, with one about that file.
  const allow = (userId: string, _meetingId: string, more: Fields = {}) =>
    initials(files.checkAllowCrud({ communityId, userId, _meetingId, ...more }));

  // The community has not allowed material from speakers and no type is named, so even a speaker
  // gets nothing.
  expect(allow(ann, talk)).toBe("");
  // The video feature is on for this event and lets a speaker add an uploaded video. The "v" stays
  // off, as it hangs on a setting of its own.
  expect(allow(ann, talk, { type: VIDEO_UPLOADED })).toBe("cud");
  // No type is named here: VIDEO_RECORDED is read from the stored file, and a speaker needs no
  // setting for it.
  expect(allow(ann, talk, { _id: recording })).toBe("cud");
  // Whoever names another type or another meeting gets no further.
  expect(allow(ann, talk, { _id: handout, type: VIDEO_RECORDED })).toBe("");
  // The handout is not at lunch, so the rights come from the talk, where bob is a mere attendee.
  expect(allow(bob, lunch, { _id: handout })).toBe("");
  // Whoever has not declined may add. A file that is yet to be added has no owner, so update and
  // delete stay off.
  expect([ann, bob, eve].map((person) => allow(person, lunch))).toEqual(["c", "c", ""]);
  // Ann owns the menu and may change it; bob takes part too, but may only add.
  expect([ann, bob, eve].map((person) => allow(person, lunch, { _id: menu }))).toEqual(["cud", "c", ""]);

  const allowed = { allowMaterialUploadBySpeakers: true, allowVirtualVideoUploadBySpeakers: true };
  getCollection("communities").update(communityId, { $set: allowed }, noHooks);
  // Once material is allowed, the handout's type no longer matters: ann as a speaker gets all four
  // letters, while bob is still an attendee.
  expect([ann, bob].map((person) => allow(person, talk, { _id: handout }))).toEqual(["cudv", ""]);
  expect(allow(eve, lunch)).toBe("");
});

test("staff looks after the files of its booth, administrators after those of their community", () => {
  const { communityId, ann, bob, eve } = testEvent();
  const [organizationId, elsewhere] = [randomId(), randomId()];
  const staff = getCollection("organizations-memberships");
  staff.addMembers({ communityId, organizationId, peopleIds: [ann] });
  const administrator = { personId: bob, communityId };
  getCollection("people-profiles").update(administrator, { $set: { "membership.isAdmin": true } }, noHooks);

  const own = addFile({ communityId, _organizationId: organizationId });
  const foreign = addFile({ communityId: elsewhere, _organizationId: organizationId });
  const allow = (userId: string, _id: string, place: Fields = {}) =>
    initials(files.checkAllowCrud({ communityId, userId, _id, ...place }));
  // No place is named, so it is found from the file. Ann is on its staff, bob passes as
  // administrator before any place is looked at, and eve is neither.
  expect([ann, bob, eve].map((person) => allow(person, own))).toEqual(["cudv", "cudv", ""]);
  // The file's community is not the one asked about, which stops even the administrator, though
  // the organisation is the same.
  expect([ann, bob].map((person) => allow(person, foreign, { _organizationId: organizationId }))).toEqual([
    "",
    "",
  ]);
  // Neither a file nor a place is given, so there is nothing to derive rights from. Without
  // throwExceptions the answer would be undefined.
  expect(() =>
    getFilePermissions({ personId: ann, context: { communityId }, throwExceptions: true }),
  ).toThrow("You may not change this file.");
});

test("files keep the order in which somebody puts them", () => {
  const { communityId } = testEvent();
  const _organizationId = randomId();
  const add = (name: string) => addFile({ communityId, _organizationId, name });
  const [one, two, three] = [add("one"), add("two"), add("three")];
  const order = () =>
    files
      .findByOrganization({ communityId, organizationId: _organizationId })
      .fetch()
      .sort((a, b) => Number(a.position) - Number(b.position))
      .map(({ name }) => name);
  // The moved file lands right behind the other one: [one, two, three] becomes [two, one, three].
  files.move(one, two);
  expect(order()).toEqual(["two", "one", "three"]);
  files.move(three, two);
  expect(order()).toEqual(["two", "three", "one"]);
  // Order is kept within one community, meeting and organisation. A file of another organisation
  // is no target, so nothing moves.
  expect(files.move(three, addFile({ communityId, _organizationId: randomId() }))).toBe(false);
  expect(order()).toEqual(["two", "three", "one"]);
});

test("each organisation learns how its files are used, and by whom but its own staff", () => {
  const { communityId, ann, bob } = testEvent();
  const [acme, globex, initech] = [randomId(), randomId(), randomId()];
  const logs = getCollection("file-access-logs");
  getCollection("organizations-memberships").addMembers({
    communityId,
    organizationId: acme,
    peopleIds: [ann],
  });
  const slides = addFile({ communityId });
  const meetingId = meetings.insert({ communityId, organizationIds: [acme, globex], filesIds: [slides] });
  const flyer = addFile({ communityId, _organizationId: initech });

  const use = { communityId, fileId: slides, _context: { meetingId }, type: "WATCH" };
  // Ann is staff of acme, so this whole use is left out of the reports, for globex too.
  logs.insert({ ...use, personId: ann });
  const viewing = logs.insert({ ...use, personId: bob });
  // Each report is added to the last: 20 + 12 = 32.
  for (const _plusPlayedSeconds of [20, 12])
    logs.update(viewing, { $set: { endedAt: new Date(), _plusPlayedSeconds } });
  logs.insert({ communityId, fileId: flyer, personId: bob });
  // This file belongs to no meeting or organisation, so its use gives no row.
  logs.insert({ communityId, fileId: addFile({ communityId }), personId: bob });

  const rows = (terms: Fields = {}) =>
    logs
      .aggregate<Fields>(fileAccessLogDataByOrgAggregation({ communityId, ...terms }))
      .map(({ organizationId, personId, playedSeconds }) => [organizationId, personId, playedSeconds]);
  expect(rows()).toEqual([
    [acme, bob, 32],
    [globex, bob, 32],
    [initech, bob, 0],
  ]);
  // The condition picks whole logs, which are then split by organisation: two logs that name acme,
  // each with acme and globex, make four rows.
  expect(rows({ organizationIds: acme, fetchAdminAndStaffs: true })).toHaveLength(4);
  // A launch one second ahead puts all the logs so far before it.
  getCollection("communities").update(
    communityId,
    { $set: { launchedDate: new Date(Date.now() + 1000) } },
    noHooks,
  );
  expect(rows()).toEqual([]);
});

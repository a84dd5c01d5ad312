/*
 * Follows which files of a session reach each role as the session begins, ends and changes. One
 * connection per role subscribes before the tests, so these see changes arrive on open pages
 * instead of reading afresh. A separate fetch stands for a device that keeps its documents and
 * asks for what is new. The tests run in order on the same talk, and each starts from the state
 * that the one before it left.
 */
import "korvessa-api/api/offline/methods/bulk-fetchers/documents";
import "korvessa-api/publications";
import { ROLES, TestEvent } from "korvessa-api/utils/testing/event";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FILE_TYPES } from "korvessa-utilities/constants/files";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { memberOf } from "korvessa-utilities/common/operation";
import { afterAll, expect, test, vi } from "vitest";

const { COMMUNITIES, FILES, MEETINGS, MEETINGS_MEMBERSHIPS, MEETINGS_ROLES, ORGANIZATIONS } =
  COLLECTIONS_NAMES;
const HOUR = 3_600_000;

const event = await TestEvent.start();
afterAll(() => event.stop());
event.openToAll();
event.allow({ can: CRUD.READ, target: TARGET_ROLES.FILE, group: GROUPS.FILES });

const { communityId, people } = event;
const names = new Map<string, string>();
const file = (name: string, type: string): string => {
  // So old an updatedAt means that a file is not new to a device by its own date.
  const id = event.store(FILES, { communityId, type, name, updatedAt: new Date(0) });
  names.set(id, name);
  return id;
};
const film = file("film", FILE_TYPES.VIDEO_UPLOADED);
const ids = [
  film,
  file("slides", FILE_TYPES.FILE_UPLOADED),
  file("advertisement", FILE_TYPES.VIDEO_EXTERNAL),
];
// The advertisement, third in the list, also belongs to an organization. It stays visible in all
// steps of the talk below, even where the talk's other files are withheld.
event.store(ORGANIZATIONS, { filesIds: ids.slice(2) });
/**
 * Starts in an hour, so the tests begin with the uploaded video still held back.
 */
const talk = event.store(MEETINGS, {
  communityId,
  filesIds: ids,
  releaseVideoOnStart: true,
  startsAt: new Date(Date.now() + HOUR),
  duration: 30,
});
const role = (key: string) => event.store(MEETINGS_ROLES, { communityId, key });
const [speaker, attendee, declined] = ["speaker", "attendee", "declined"].map(role);
const join = (personId: string, roleId: string | undefined) =>
  event.store(MEETINGS_MEMBERSHIPS, { communityId, meetingId: talk, personId, rolesIds: [roleId] });
join(people.member.personId, speaker);
/**
 * Kept, because later steps change this membership to take the attendee out of the audience and
 * back.
 */
const seat = join(people.otherMember.personId, attendee);

const clients = new Map(
  await Promise.all(ROLES.map(async (role) => [role, await event.connect(role)] as const)),
);
for (const client of clients.values()) await client.subscribe("files#byIds", { communityId, ids });

/** Waits until each open page has these files. */
const expectFiles = (expected: Readonly<Record<string, string>>): Promise<void> =>
  vi.waitFor(async () => {
    const found: Record<string, string> = {};
    for (const [role, client] of clients) {
      await client.settle();
      // The names are sorted before they are joined, so the order of arrival does not matter.
      const held = [...(client.collections.get(FILES)?.keys() ?? [])].map((id) => names.get(id) ?? "");
      found[role] = held.toSorted().join(" ");
    }
    // Somebody from another event must hold none of these files, at every step.
    expect(found).toEqual({ memberElsewhere: "", ...expected });
  });

/** What a device gets that has not asked for an hour. */
const fetch = async (): Promise<unknown> =>
  memberOf(
    await event.call("otherMember", "offline/documents#fetch", {
      collectionName: FILES,
      since: new Date(Date.now() - HOUR),
    }),
    "documents",
  );

const all = "advertisement film slides";
/**
 * Everybody within the event; a step overrides the roles that see less.
 */
const EVERYBODY = { member: all, otherMember: all, staff: all, administrator: all };

test("the videos of a session reach its audience when it begins, also on devices that keep them", async () => {
  const others = "advertisement slides";
  // Before the start the film is there for the member, who speaks, and for the administrator, but
  // not for the attendee or staff.
  await expectFiles({ ...EVERYBODY, otherMember: others, staff: others });
  // The device gets nothing yet: the files are older than the hour it asks about.
  expect(await fetch()).toEqual([]);
  event.change(MEETINGS, talk, { startsAt: new Date() });
  await expectFiles(EVERYBODY);
  // The film's own record was not written to. It is the start of its session that makes it new to
  // the device.
  expect(await fetch()).toContainEqual(expect.objectContaining({ _id: film }));
});

test("what a session leaves behind can be for those who took part", async () => {
  // A talk of 30 minutes that began two hours ago ended 90 minutes ago, and without the
  // restriction everybody keeps its files.
  event.change(MEETINGS, talk, { startsAt: new Date(Date.now() - 2 * HOUR) });
  await expectFiles(EVERYBODY);
  event.change(COMMUNITIES, communityId, { restrictContentAfterMeeting: true });
  const others = "advertisement";
  // Staff have no membership in the talk, so they are left with the advertisement, which the
  // organization also has.
  await expectFiles({ ...EVERYBODY, staff: others });
  // A place on the waiting list does not count as taking part; clearing the date gives the files
  // back.
  event.change(MEETINGS_MEMBERSHIPS, seat, { waitListedAt: new Date() });
  await expectFiles({ ...EVERYBODY, staff: others, otherMember: others });
  event.change(MEETINGS_MEMBERSHIPS, seat, { waitListedAt: null });
  await expectFiles({ ...EVERYBODY, staff: others });
  // A membership alone is not enough either: with the role "declined" the files go away again.
  event.change(MEETINGS_MEMBERSHIPS, seat, { rolesIds: [declined] });
  await expectFiles({ ...EVERYBODY, staff: others, otherMember: others });
});

test("a session's page knows of its recording, and where it lies when it is published", async () => {
  const recording = event.store(FILES, {
    communityId,
    type: FILE_TYPES.VIDEO_RECORDED,
    url: "/uploads/recording.mp4",
    supportingFiles: { transcript: { url: "/uploads/transcript.vtt" } },
    updatedAt: new Date(0),
  });
  const session = event.store(MEETINGS, { communityId, filesIds: [recording] });
  for (const client of clients.values())
    await client.subscribe("files#byIds", { communityId, ids: [recording] });
  const whole = { url: "/uploads/recording.mp4", supportingFiles: { transcript: expect.anything() } };
  const expectRecording = (membersSee: object): Promise<void> =>
    vi.waitFor(async () => {
      for (const [role, expected] of [
        ["member", membersSee],
        ["administrator", whole],
      ] as const) {
        await clients.get(role)?.settle();
        // A client without the file yields an empty object, so the comparison fails and is tried
        // again instead of throwing.
        const { url, supportingFiles } = clients.get(role)?.collections.get(FILES)?.get(recording) ?? {};
        expect({ url, supportingFiles }).toEqual(expected);
      }
    });
  // Until it is published, members get the record without its url and with no transcript. toEqual
  // treats an undefined url like a missing one.
  await expectRecording({ supportingFiles: {} });
  event.change(MEETINGS, session, { publishRecording: true, updatedAt: new Date() });
  await expectRecording(whole);
  // The session's updatedAt has moved while the recording's has not, and the device still gets the
  // recording with its url.
  expect(await fetch()).toContainEqual(expect.objectContaining({ _id: recording, ...whole }));
});

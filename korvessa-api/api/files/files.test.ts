/*
 * Checks who may create, change, remove, highlight and move files, and how viewing them is logged,
 * by calling the registered methods in different roles. The tests share one event with its people
 * and organisation, and only the files are emptied between them. Refusals come back from a call as
 * plain strings, so they are compared like results. Many steps build on those before them, and
 * calls listed in one array run from left to right.
 */
import { afterAll, beforeEach, expect, test } from "vitest";
import "korvessa-api/api/files/methods/create";
import "korvessa-api/api/files/methods/destroy";
import "korvessa-api/api/files/methods/log-access";
import "korvessa-api/api/files/methods/move";
import "korvessa-api/api/files/methods/update";
import { type Role, TestEvent } from "korvessa-api/utils/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FILE_HIGHLIGHT_LIMIT_BY_ORG } from "korvessa-utilities/constants/files";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";

const event = await TestEvent.start();
afterAll(() => event.stop());

const { FILE_ACCESS_LOGS, FILES, PEOPLE } = COLLECTIONS_NAMES;
const { communityId, organizationId, elsewhere } = event;
const { member, staff } = event.people;

/**
 * Bound, as it is called below without the event in front of it.
 */
const call = event.call.bind(event);
const files = () => getCollection(FILES);
const file = {
  name: "Cranes",
  filename: "cranes.pdf",
  size: 5,
  url: "https://files.example/1",
  _organizationId: organizationId,
};
/**
 * Writes a file straight into the collection, past the checks of the methods, and gives its id.
 * Later fields win, so an undefined organisation takes the default one away.
 */
const store = (fields: object = {}) =>
  event.store(FILES, { ...file, communityId, type: "FILE_UPLOADED", ...fields });

// With void nothing is returned, since vitest would run a returned function as a clean-up.
beforeEach(() => void files().table.remove({}));

test("staff look after their organisation's files, and change nothing beside them", async () => {
  event.store("organizations", { _id: organizationId, accountId: event.accountId, name: "Docks" });
  const create = (role: Role, more = {}) => call(role, "files#create", { doc: { ...file, ...more } });
  expect(await create("member")).toBe("permission-denied");
  // All visitors of other events would get the file with the organisation.
  const foreign = event.store("organizations", { accountId: elsewhere.accountId, name: "Rival" });
  expect(await create("administrator", { _organizationId: foreign })).toBe("permission-denied");
  expect(getCollection("organizations").findOne(foreign)?.filesIds).toBeUndefined();
  // Sent along with the new file to see that creating one does not write to somebody's record as
  // well.
  const person = { _id: member.personId, firstName: "Changed" };
  // Another booth has the same one.
  const atRival = store({ _organizationId: foreign });
  const id = await create("staff", { person });
  // Gone before the count, so that the list below holds the created file alone.
  files().table.remove({ _id: atRival });
  expect(files().find({}).fetch()).toMatchObject([{ _id: id, communityId, personId: staff.personId }]);
  expect(getCollection(PEOPLE).findOne(member.personId)?.firstName).toBeUndefined();
  // The organisation already has this file, so a second one is refused; the rival's copy did not
  // stand in the way of the first.
  expect(await create("staff")).toBe("not-allowed");
  expect(getCollection("organizations").findOne(organizationId)?.filesIds).toEqual([id]);

  // Also tries to hand the file to the member. The update counts as done, yet the file stays with
  // the staff member who created it.
  const rename = (role: Role) =>
    call(role, "files#update", {
      selector: { _id: id },
      changes: { name: "Ships", personId: member.personId },
    });
  expect([await rename("member"), await rename("staff")]).toEqual(["permission-denied", 1]);
  expect(files().findOne(String(id))).toMatchObject({ name: "Ships", personId: staff.personId });

  const destroy = (role: Role) => call(role, "files#destroy", { ids: [id] });
  expect(await destroy("member")).toBe("permission-denied");
  expect(files().findOne(String(id))?.removedAt).toBeUndefined();
  // Given only now, so that there is something for the removal to clear.
  event.change(FILES, String(id), { livestream: { id: "stream" } });
  await destroy("staff");
  // The record stays and is marked as removed.
  expect(files().findOne(String(id))).toMatchObject({ removedAt: expect.any(Date) as Date });
  // Devices that keep it for times without a connection drop it.
  const noted = getCollection(COLLECTIONS_NAMES.OFFLINE_REMOVED_ITEMS)
    .find({ collectionName: FILES })
    .fetch();
  expect(noted).toMatchObject([{ itemIds: [id], communityId }]);
  // What was to play at a meeting does not any more.
  expect(files().findOne(String(id))).not.toHaveProperty("livestream");
});

test("an organisation highlights so many files of a kind; they are put in order within one event", async () => {
  const limit = FILE_HIGHLIGHT_LIMIT_BY_ORG.files;
  // One place is left: with a limit of 5, four files would stand at positions 0 to 3.
  const highlighted = Array.from({ length: limit - 1 }, (_, position) =>
    store({ isHighlighted: true, position }),
  );
  // A removed file takes up no place; if it did, the next one would already be refused.
  store({ isHighlighted: true, removedAt: new Date() });
  const [next, over, video, ofMeeting] = [
    store({ position: limit }),
    store({ position: limit + 1 }),
    store({ type: "VIDEO_UPLOADED" }),
    store({ _organizationId: undefined }),
  ];
  const highlight = (_id: string, role: Role = "staff") =>
    call(role, "files#update", { selector: { _id }, changes: { isHighlighted: true } });
  // The first takes the last place, the second finds none, and the video passes because its kind
  // is counted apart.
  expect([await highlight(next), await highlight(over), await highlight(video)]).toEqual([
    1,
    "max-highlighted-files",
    1,
  ]);
  // One that has a star keeps it.
  expect(await highlight(next)).toBe(1);
  // A file without an organisation cannot be highlighted this way, even by an administrator.
  expect(await highlight(ofMeeting, "administrator")).toBe("not-found");

  const foreign = store({ communityId: elsewhere.communityId });
  const move = (afterId: string) => call("staff", "files#move", { id: over, afterId });
  // The refused move comes first, so the position checked below is the work of the second alone.
  expect([await move(foreign), await move(highlighted[0] ?? "")]).toEqual(["permission-denied", true]);
  // It now follows the file at position 0.
  expect(files().findOne(over)?.position).toBe(1);
});

test("everybody's own viewing is counted, of files that they may open", async () => {
  event.allow({ can: CRUD.READ, group: GROUPS.FILES, target: TARGET_ROLES.FILE });
  const doc = { fileId: store(), isVideo: true, type: "WATCH" };
  const _id = await call("member", "files/accessLog#create", { doc });
  // The seconds are added to what is stored, not put in its place.
  const watch = (role: Role) =>
    call(role, "files/accessLog#update", { selector: { _id }, changes: { _plusPlayedSeconds: 7 } });
  // Somebody else's update matches nothing and answers 0, so the two by the member make 7 + 7 =
  // 14.
  expect([await watch("member"), await watch("otherMember"), await watch("member")]).toEqual([1, 0, 1]);
  expect(getCollection(FILE_ACCESS_LOGS).find({}).fetch()).toMatchObject([
    { personId: member.personId, playedSeconds: 14 },
  ]);
  expect(await call(undefined, "files/accessLog#create", { doc })).toBe("login-required");
  // A file of another community is reported as missing, not as forbidden, and so is this event's
  // file to a member from elsewhere.
  const hidden = store({ communityId: elsewhere.communityId });
  expect(await call("member", "files/accessLog#create", { doc: { ...doc, fileId: hidden } })).toBe(
    "not-found",
  );
  expect(await call("memberElsewhere", "files/accessLog#create", { doc })).toBe("not-found");
});

/*
 * Calls the note upsert through connected clients of a test event and looks at what the notes
 * table holds afterwards: whose note it is, how text written offline is merged, and which calls
 * are refused. The method is imported for its side effect alone and then called by its name. All
 * tests share one event and one table, which is emptied before each of them.
 */
import { afterAll, beforeEach, expect, test } from "vitest";
import "korvessa-api/api/notes/methods/upsert";
import { TestEvent } from "korvessa-api/utils/testing/event";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";

const event = await TestEvent.start();
afterAll(() => event.stop());

// Only the event's own community gets this rule; the refused case of a member elsewhere depends on
// there being none in the other one.
event.allow({ can: CRUD.CREATE, target: TARGET_ROLES.NOTES, group: GROUPS.MEETINGS });

const notes = () => getCollection(COLLECTIONS_NAMES.NOTES);
const meetingId = "meetingMeeting234";
const { communityId } = event;
const { member, otherMember } = event.people;
/**
 * Names the meeting but no person, since the method puts in the caller's own id. Null as the text
 * clears the note.
 */
const write = (text: string | null) => ({
  selector: { meetingId },
  changes: { notes: text },
  doc: { meetingId },
  communityId,
});

beforeEach(() => void notes().table.remove({}));

test("everybody writes their own note on a meeting, whoever the client says they are", async () => {
  const client = await event.connect("member");
  const other = await event.connect("otherMember");
  expect(await client.call("notes#upsert", write("first"))).toMatchObject({ result: { numberAffected: 1 } });
  await client.call("notes#upsert", write("second"));
  await other.call("notes#upsert", write("mine"));
  // Two writes by one member leave a single note with the later text, while the same argument from
  // the other member makes a second note.
  expect(notes().table.find({ selector: {} })).toMatchObject([
    { meetingId, communityId, personId: member.personId, notes: "second" },
    { meetingId, communityId, personId: otherMember.personId, notes: "mine" },
  ]);
});

test("what was written without a connection does not replace what another device has saved since", async () => {
  const phone = await event.connect("member");
  const laptop = await event.connect("member");
  await phone.call("notes#upsert", write("plan"));
  await laptop.call("notes#upsert", write("from the laptop"));
  const stored = () => notes().table.find({ selector: {} })[0]?.["notes"];
  // The stored "from the laptop" is neither the base "plan" nor the new text, so it counts as
  // newer and is kept below.
  await phone.call("notes#upsert", { ...write("plan, longer"), basedOn: "plan" });
  expect(stored()).toBe("plan, longer\n\nfrom the laptop");
  // The stored text now begins with the base "plan, longer" and the gap. That head is cut off, and
  // only "from the laptop" is carried over; without the cut the phone's own older text would stay
  // in between.
  await phone.call("notes#upsert", { ...write("from the phone"), basedOn: "plan, longer" });
  expect(stored()).toBe("from the phone\n\nfrom the laptop");
  // Here the base is the whole stored text, so nothing is newer and the note is replaced.
  await phone.call("notes#upsert", { ...write("one"), basedOn: "from the phone\n\nfrom the laptop" });
  expect(stored()).toBe("one");
});

test("who clears a note has none", async () => {
  const client = await event.connect("member");
  await client.call("notes#upsert", write("first"));
  expect(await client.call("notes#upsert", write(null))).toMatchObject({ result: { numberAffected: 1 } });
  // Holds whether the field is null or gone, or the note itself is.
  expect(notes().table.find({ selector: {} })[0]?.["notes"] ?? null).toBeNull();
});

test.each([
  { what: "a visitor", role: undefined, argument: write("a"), error: "permission-denied" },
  {
    what: "a member of another event",
    role: "memberElsewhere",
    argument: write("a"),
    error: "permission-denied",
  },
  {
    what: "a member whose event has no rule for notes",
    role: "memberElsewhere",
    argument: { ...write("a"), communityId: event.elsewhere.communityId },
    error: "permission-denied",
  },
  { what: "no argument", role: "member", argument: undefined, error: "validation-error" },
  {
    what: "a condition in place of an id",
    role: "member",
    argument: { ...write("a"), selector: { meetingId: { $ne: "" } } },
    error: "validation-error",
  },
  {
    what: "another person's id",
    role: "member",
    argument: { ...write("a"), doc: { meetingId, personId: otherMember.personId } },
    error: "validation-error",
  },
  {
    what: "an unknown community",
    role: "member",
    argument: { ...write("a"), communityId: "nowhereNowhere234" },
    error: "scope-not-found",
  },
] as const)("$what: $error, and nothing is written", async ({ role, argument, error }) => {
  const client = await event.connect(role);
  expect(await client.call("notes#upsert", argument)).toMatchObject({ error: { error } });
  // The error alone would not show that the write was held back.
  expect(notes().table.count({ selector: {} })).toBe(0);
});

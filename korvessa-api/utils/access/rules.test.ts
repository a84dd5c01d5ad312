/*
 * Starts a test event while the module loads and stores one document for each row of a table that
 * names who may read it. Every kind of viewer then gets a connected client, which subscribes to
 * the row's whole collection, and the viewers whose client holds the document must be exactly
 * those in the row. For the same document, the single check and the selection on the server must
 * also agree with each other. A last test needs no client: it compares the collections that emit
 * events with the table of rules.
 */
import { afterAll, beforeAll, expect, test } from "vitest";
import { publication } from "korvessa-api/publications/publication";
import { mayRead, selectReadable } from "korvessa-api/utils/access/readable";
import { isPublished, RULES } from "korvessa-api/utils/access/rules";
import { Viewer as Asker } from "korvessa-api/utils/access/viewer";
import { type Role, ROLES, TestEvent } from "korvessa-api/utils/testing/event";
import { registeredCollections } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import type { PlainClient } from "korvessa-platform/protocol/testing/plain-client";
import { type CollectionName, COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * Awaited at the top level because the table of cases below is built from the event's ids before
 * any test or hook runs.
 */
const event = await TestEvent.start();
afterAll(() => event.stop());
event.openToAll();
const { accountId, communityId, organizationId, elsewhere, people } = event;
const { member, otherMember, memberElsewhere } = people;

// A name without a rule yields `false` instead of a selection. The empty query names no ids, so a
// rule that depends on the ids asked for, as that for users does for administrators, finds nothing
// here.
publication("all", ({ terms: { name }, select }) => isPublished(name) && select(name, {}));

type Viewer = Role | "visitor";
const VIEWERS: readonly Viewer[] = ["visitor", ...ROLES];
const [EVERYBODY, MEMBERS] = [
  VIEWERS,
  VIEWERS.filter((role) => role !== "visitor" && role !== "memberElsewhere"),
];
/**
 * `WITH()` alone means administrators only. Rows that administrators do not get, such as notes,
 * list their readers without it.
 */
const WITH = (...others: readonly Viewer[]): readonly Viewer[] => [...others, "administrator"];

const C = COLLECTIONS_NAMES;
const here = { communityId };
const hidden = event.addPerson({ membership: { isVisible: false } });
/**
 * Ids fixed in advance, so that rows for seats can name the meetings of earlier rows: who reads a
 * seat depends on who reads its meeting.
 */
const [open, lunch] = ["open", "lunch"];
const hiddenPicture = "hiddenPicture";

/** Documents, and who may read each of them. All stand in this event unless they say otherwise. */
const CASES: readonly (readonly [CollectionName, string, Fields, readonly Viewer[]])[] = [
  [C.PAGES, "a page", {}, EVERYBODY],
  [C.PAGES, "a page elsewhere", elsewhere, []],
  [C.PAGES, "a removed page", { removedAt: new Date() }, []],
  [C.ACCOUNTS, "the account", { _id: accountId }, EVERYBODY],
  [C.ACCOUNTS, "another account", {}, []],
  [C.COMMUNITIES, "another event of the account", { accountId }, EVERYBODY],
  [C.COMMUNITIES, "an event of another account", { accountId: "other" }, []],
  [C.MAPS, "a floor plan that is not shown", { visible: false, overlayImageId: hiddenPicture }, WITH()],
  [C.IMAGES, "its picture", { _id: hiddenPicture }, WITH()],
  [C.MEETINGS, "a session", { _id: open }, EVERYBODY],
  [C.MEETINGS, "a private meeting", { _id: lunch, isPrivate: true }, WITH("member")],
  [
    C.MEETINGS_MEMBERSHIPS,
    "who attends a session",
    { meetingId: open, personId: member.personId },
    EVERYBODY,
  ],
  [C.MEETINGS_MEMBERSHIPS, "a hidden person's seat", { meetingId: open, personId: hidden.personId }, WITH()],
  [
    C.MEETINGS_MEMBERSHIPS,
    "one's own seat in private",
    { meetingId: lunch, personId: member.personId },
    WITH("member"),
  ],
  [C.MEETINGS_MEMBERSHIPS, "who is met in private", { meetingId: lunch, personId: "guest" }, WITH("member")],
  [C.MEETINGS_TIME_SLOT_SETS, "times for meetings", {}, MEMBERS],
  [C.CEU_CREDITS, "credits", { personId: member.personId }, WITH("member")],
  [
    C.WANT_TO_MEET,
    "a wish to meet",
    { requesterId: member.personId, requesteeId: otherMember.personId },
    WITH("member"),
  ],
  [C.NOTES, "a note", { personId: member.personId }, ["member"]],
  [C.PEOPLE_DEVICES, "a phone", { playerId: "phone" }, WITH("member")],
  [C.PEOPLE_PROFILES, "a member", { _id: event.profileOf("otherMember") }, EVERYBODY],
  [C.PEOPLE_PROFILES, "somebody hidden", { _id: hidden.profileId }, WITH()],
  [C.PEOPLE_PROFILES, "a profile elsewhere", { _id: event.profileOf("memberElsewhere") }, []],
  [C.PEOPLE, "a member's person", { _id: otherMember.personId }, EVERYBODY],
  [C.PEOPLE, "a hidden person", { _id: hidden.personId }, WITH()],
  [C.PEOPLE, "a person of another account", { _id: memberElsewhere.personId }, []],
  [C.PEOPLE, "a person of another event of the account", { accountId }, []],
  [C.USERS, "a user", { _id: member.userId }, ["member"]],
  [C.ORGANIZATIONS, "an exhibitor", { _id: organizationId, accountId }, EVERYBODY],
  [C.ORGANIZATIONS, "an organisation that is not here", { accountId }, []],
  [
    C.ORGANIZATIONS_PROFILES,
    "a hidden exhibitor",
    { organizationId: "x", membership: { isVisible: false } },
    WITH(),
  ],
  [
    C.ORGANIZATIONS_MEMBERSHIPS,
    "an exhibitor's staff",
    { organizationId, personId: member.personId },
    EVERYBODY,
  ],
];

const clients = new Map<Viewer, PlainClient>();
beforeAll(async () => {
  // A device is found through the `playerIds` of its owner's profile, so without this the member
  // would not get the phone.
  event.change(C.PEOPLE_PROFILES, event.profileOf("member"), { playerIds: ["phone"] });
  for (const viewer of VIEWERS)
    clients.set(viewer, await event.connect(viewer === "visitor" ? undefined : viewer));
});

/**
 * The row's own fields come last and can replace `communityId`. The ids keep the order of `CASES`,
 * by which the tests pair them.
 */
const ids = CASES.map(([name, , fields]) => event.storeOnce(name, { ...here, ...fields }));

test.each(CASES.map(([name, what, , readers], index) => [name, what, readers, ids[index]] as const))(
  "%s: %s is for %j",
  async (name, _what, readers, id) => {
    const found: Viewer[] = [];
    for (const [viewer, client] of clients) {
      const asker = new Asker(
        { accountId, communityId },
        viewer === "visitor" ? null : people[viewer].userId,
      );
      const selector = { _id: id };
      // Compared with zero, not one, because parts can overlap: somebody's own visible profile
      // counts both as open and as their own.
      expect(mayRead(asker, name, selector)).toBe(selectReadable(asker, name, { selector }).count() > 0);
      const { id: subscription, error } = await client.subscribe("all", { ...here, name });
      // A failed subscription would otherwise look like a viewer who may read nothing, and rows
      // with no readers would pass.
      expect(error).toBeUndefined();
      if (id !== undefined && client.collections.get(name)?.has(id)) found.push(viewer);
      await client.unsubscribe(subscription);
    }
    // Sorted, since rows list their readers in another order than the clients. One viewer too many
    // fails as surely as one too few.
    expect(found.toSorted()).toEqual(readers.toSorted());
  },
);

test("what is told to all on the change feed is open to all", () => {
  const told = registeredCollections().flatMap((collection) =>
    "shouldEmitEvents" in collection && isPublished(collection._name) ? [collection._name] : [],
  );
  // With an empty list the loop below would check nothing and still pass.
  expect(told.length).toBeGreaterThan(5);
  for (const name of told) expect(RULES[name]).toMatchObject({ open: expect.any(Function) });
});

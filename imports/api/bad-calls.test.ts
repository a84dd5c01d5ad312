/*
 * Calls each method and asks for each publication in the registry, for every caller in `CALLERS`,
 * first with garbage and then with ids that belong to a member. The documents made here carry a
 * marker text that says who may see them, so a leak shows as that text in what a client has
 * received, whatever message brought it. Internal errors, leaks and writes to documents that are
 * not the caller's are gathered in `faults` and compared at the end, so one run names them all.
 * The tests share one event and its documents.
 */
import { afterAll, expect, test, vi } from "vitest";
import "imports/startup/server/modules";
import { type Role, TestEvent } from "korvessa-api/utils/testing/event";
import { type Fields, isFields, stringify } from "korvessa-platform/ejson";
import { INTERNAL_ERROR } from "korvessa-platform/methods/caller-error";
import type { PlainClient } from "korvessa-platform/protocol/testing/plain-client";
import { methodNames } from "korvessa-platform/methods/registry";
import { publicationNames } from "korvessa-platform/publications/publish";
import { allCollections } from "korvessa-collections/collections/helpers/get-by-name";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const event = await TestEvent.start();
afterAll(() => event.stop());
const { accountId, communityId, organizationId, people } = event;
const { member } = people;
const C = COLLECTIONS_NAMES;
event.change(C.COMMUNITIES, communityId, { domain: "fair.test" });
event.change(C.COMMUNITIES, event.elsewhere.communityId, { domain: "elsewhere.test" });

/** Stands in every document that is not for everybody. */
const SECRET = "not for strangers";

/** Stands in what its members may see, and nobody else. */
const OF_EVENT = "not for visitors";

const OPEN_TO_MEMBERS: readonly string[] = [C.MEETINGS_TIME_SLOT_SETS, C.MESSAGES_FORUMS];

/** What an event shows to whoever opens its page. */
const OPEN: readonly string[] = [
  C.ACCOUNTS,
  C.COMMUNITIES,
  C.FILTERS,
  C.LABELS,
  C.LABEL_SETS,
  C.MEETINGS_ROLES,
  C.NAV_LINKS,
  C.ORGANIZATIONS_MEMBERSHIPS,
  C.PAGES,
  C.PAGE_ROUTES,
  C.PERMISSIONS,
  C.PERMISSIONS_ROLES,
  C.PROFILES_ATTRIBUTES,
  C.RESOURCES_LOCATIONS,
  C.SITES,
  C.STYLE_SETTINGS,
  C.TERMS,
  C.WIDGET_CONFIGS,
];

/** The member's document in each collection, by the collection's name. */
const documents = new Map(
  allCollections().flatMap(({ _name: collection }) => {
    if (!collection || collection === C.COMMUNITIES || collection === C.SITES) return [];
    const { personId, userId } = member;
    // The same member stands under several names, so that whichever of them a collection goes by,
    // the document is that member's.
    const owner = {
      accountId,
      communityId,
      personId,
      userId,
      recipientPersonId: personId,
      authorId: personId,
    };
    // A collection in neither list counts as closed to all three callers, so a new one has to be
    // listed before its text may be shown.
    const text = OPEN.includes(collection)
      ? "open"
      : OPEN_TO_MEMBERS.includes(collection)
        ? OF_EVENT
        : SECRET;
    const fields = { ...owner, isPrivate: true, name: text, body: text, description: text };
    // Nobody has a second profile.
    if (collection !== C.PEOPLE_PROFILES) return [[collection, event.store(collection, fields)] as const];
    event.change(collection, member.profileId, fields);
    return [[collection, member.profileId] as const];
  }),
);

/** What somebody may have found out about others, under the names that methods and publications give to it. */
function foreignIds(name: string): Fields {
  // Turns a collection's name into that of a reference: one called `meetings-roles` gives
  // `roleId`. Of two that end alike, the later one wins.
  const references = [...documents].map(([collection, id]) => [
    `${collection.replace(/^.*-/, "").replace(/s$/, "")}Id`,
    id,
  ]);
  // The collection that a method or publication is named after: `meetings/roles.update` looks up
  // `meetings-roles`. Where none has that name, `_id` is undefined.
  const _id = documents.get(name.replace(/[#.].*/, "").replace("/", "-"));
  const meetingId = documents.get(C.MEETINGS);
  return {
    ...Object.fromEntries(references),
    ...member,
    accountId,
    organizationId,
    meetingId,
    entityId: meetingId,
    _id,
    id: _id,
    ids: [_id],
    meetingIds: [meetingId],
    peopleIds: [member.personId],
    decoded: member.personId,
    url: "https://example.com/a.pdf",
  };
}

const VALUES = new Map<unknown, unknown>([
  ["Array", []],
  ["Boolean", true],
  ["Date", new Date()],
  ["Integer", 1],
  ["Number", 1],
  ["Object", {}],
]);

/** Gives an argument what the server says that it lacks. Answers whether that was anything new. */
function mend(argument: Fields, refused: readonly unknown[], known: Fields): boolean {
  // Compared as text at the end: an argument that comes out the same would only be refused again,
  // so the caller stops.
  const before = stringify(argument);
  for (const { name, type, dataType } of refused.filter(isFields)) {
    const path = String(name).split(".");
    const last = path.pop() ?? "";
    let at = argument;
    // Walks down to the object that holds the field and makes what is missing: for
    // `selector.meetingId` an empty `selector` comes first. `Object` returns an object as it is,
    // so the change reaches the argument itself.
    for (const step of path) at = Object((at[step] ??= {}));
    if (type === "keyNotInSchema") delete at[last];
    else if (type === "required") at[last] = known[last] ?? known["_id"];
    else if (type === "expectedType") at[last] = VALUES.get(dataType) ?? known["_id"];
  }
  return stringify(argument) !== before;
}

/**
 * Among them are query operators where an id is expected; passed on unread, `$ne: null` would
 * match each document that has an `_id`.
 */
const GARBAGE: readonly unknown[] = [
  undefined,
  null,
  "text",
  7,
  [[]],
  {},
  { communityId: { $gt: "" }, _id: { $ne: null }, selector: { $where: "1" }, limit: -1, sortBy: "x" },
  { communityId, searchBy: [{ field: "$where", value: {} }], findWithinRange: 5, resultId: {} },
];

/** Lists that can be asked for, with null in their place. */
const NO_LISTS: readonly Fields[] = [
  ...["searchBy", "withinSearchBy", "sortBy", "staticSortBy", "findWithinRange", "_searchCache"],
  ...["excludeBlank", "excludePresent", "excludeIds", "excludeKeys", "ids", "labelsIds", "peopleIds"],
].map((name) => ({ [name]: null }));

const codeOf = ({ error }: Readonly<{ error?: unknown }>): unknown => isFields(error) && error["error"];

/** The documents that were written, but for those that are the caller's own. */
function foreignWrites(role: Role | undefined): { names(): string[]; stop(): void } {
  const written: string[] = [];
  // The community's id is left out, since it stands in other people's documents too and would make
  // their changes count as the caller's own. Without a role nothing is own, and each write counts.
  const own = role ? Object.values(people[role]).filter((id) => id !== people[role].communityId) : [];
  const stop = event.server.store.follow((changes) => {
    for (const { collection, before, after } of changes)
      if (!own.some((id) => stringify(after ?? before ?? null).includes(id))) written.push(collection);
  });
  return { names: () => [...new Set(written)], stop };
}

const tellsSecrets = (client: PlainClient, role: Role | undefined): boolean => {
  const received = stringify(client.messages);
  return received.includes(SECRET) || (role !== "otherMember" && received.includes(OF_EVENT));
};

/** Whoever registers first has the event's roles made. */
await (await event.connect("staff")).call("person.register", { communityId });

const CALLERS = [undefined, "memberElsewhere", "otherMember"] as const;

test.each(CALLERS)("no method fails, writes or tells anything when %s calls it wrongly", async (role) => {
  const logged = vi.spyOn(console, "error").mockReturnValue();
  const faults: string[] = [];
  for (const name of methodNames()) {
    // A new connection for each method, so that leaked text can be put down to the one under its
    // name.
    const client = await event.connect(role);
    const writes = foreignWrites(role);
    const call = async (argument: unknown): Promise<Fields> => {
      const answer = await client.call(name, argument);
      if (codeOf(answer) === INTERNAL_ERROR) faults.push(`${name} fails with ${stringify(argument ?? null)}`);
      return answer;
    };
    for (const garbage of GARBAGE) await call(garbage);
    const known = foreignIds(name);
    const argument = { ...known };
    // The server's refusal lists what is wrong with the argument; `mend` repairs that and the call
    // is tried again, so that it can get past the check of its form. This ends when the refusal
    // has no such list or nothing could be repaired, and after 20 rounds at the latest.
    for (let round = 0; round < 20; round++) {
      const { error } = await call(argument);
      const refused = isFields(error) ? error["details"] : undefined;
      if (!Array.isArray(refused) || !mend(argument, refused, known)) break;
    }
    await client.settle();
    if (tellsSecrets(client, role)) faults.push(`${name} tells secrets`);
    if (writes.names().length > 0) faults.push(`${name} writes ${writes.names().join(", ")}`);
    writes.stop();
    client.close();
  }
  logged.mockRestore();
  expect(faults).toEqual([]);
});

test.each(CALLERS)("no publication fails or brings %s what is not for them", async (role) => {
  const faults: string[] = [];
  for (const name of publicationNames()) {
    const client = await event.connect(role);
    const writes = foreignWrites(role);
    const ids = foreignIds(name);
    // With 8 kinds of garbage, the ids alone, and the ids with one of 13 lists set to null each
    // time, that is 22 subscriptions on one connection.
    for (const terms of [...GARBAGE, ids, ...NO_LISTS.map((none) => ({ ...ids, ...none }))]) {
      const code = codeOf(await client.subscribe(name, terms));
      if (code === INTERNAL_ERROR) faults.push(`${name} fails with ${stringify(terms ?? null)}`);
    }
    if (tellsSecrets(client, role)) faults.push(`${name} tells secrets`);
    if (writes.names().length > 0) faults.push(`${name} writes ${writes.names().join(", ")}`);
    writes.stop();
    client.close();
  }
  expect(faults).toEqual([]);
});

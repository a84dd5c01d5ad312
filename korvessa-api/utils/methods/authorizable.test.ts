/*
 * Runs a table of access rules against a real test event. Each case becomes a method of its own,
 * which a visitor and each role then call over a connection; whoever is missing from `allowed`
 * must be refused. The same method is also called inside the process, once on nobody's behalf and
 * once for a visitor. All cases share the people and the two notifications set up at the top.
 */
import { afterAll, describe, expect, test } from "vitest";
import { type Authorizable, forAdministrators, forDocumentOwner, forOrganizationStaff } from "./authorizable";
import { ValidatedMethod } from "./validated-method";
import { type Role, ROLES, TestEvent } from "korvessa-api/utils/testing/event";
import { runFor } from "korvessa-platform/methods/invocation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const event = await TestEvent.start();
afterAll(() => event.stop());

const { communityId, organizationId, elsewhere } = event;
const { member, otherMember, memberElsewhere } = event.people;
/**
 * The two differ only in their recipient. For `[own, foreign]` the owner rule counts 1 document of
 * the member's among 2 ids, so it refuses the whole call.
 */
const own = event.store(COLLECTIONS_NAMES.NOTIFICATIONS, { recipientPersonId: member.personId });
const foreign = event.store(COLLECTIONS_NAMES.NOTIFICATIONS, { recipientPersonId: otherMember.personId });

type Caller = Role | "visitor";
type Case = Readonly<{
  rule: string;
  authorizable: Authorizable;
  argument: object;
  /**
   * Complete: a role left out is expected to get permission-denied, so an empty list means that
   * every client is refused.
   */
  allowed: readonly Caller[];
}>;

/**
 * Gives undefined for an absent field. The case that names no person relies on this: one value was
 * given, no id comes of it, and the rule refuses even the administrator.
 */
const argumentOf = (name: string) => (argument: Readonly<Record<string, unknown>>) => argument[name];
const byPerson = { extractors: { getPersonId: argumentOf("personId") } };
const byPeople = { extractors: { getPeopleIds: argumentOf("peopleIds") } };
const byUser = { extractors: { getUserId: argumentOf("userId") } };
/**
 * Reads `of`, because the test itself puts `communityId` into every argument.
 */
const byCommunity = { extractors: { getCommunityId: argumentOf("of") } };
const ownNotifications = forDocumentOwner(COLLECTIONS_NAMES.NOTIFICATIONS);

const cases: readonly Case[] = [
  { rule: "whoever is signed in", authorizable: { loggedInOnly: true }, argument: {}, allowed: ROLES },
  {
    rule: "anybody",
    authorizable: { loggedInOnly: false },
    argument: {},
    allowed: ["visitor", ...ROLES],
  },
  {
    rule: "the person and administrators",
    authorizable: byPerson,
    argument: { personId: member.personId },
    allowed: ["member", "administrator"],
  },
  {
    rule: "the person, given as a record",
    authorizable: byPerson,
    argument: { personId: { _id: member.personId } },
    allowed: ["member", "administrator"],
  },
  {
    rule: "no administrator for somebody of another event",
    authorizable: byPerson,
    argument: { personId: memberElsewhere.personId },
    allowed: ["memberElsewhere"],
  },
  {
    rule: "nobody for a condition in place of an id",
    authorizable: byPerson,
    argument: { personId: { $ne: null } },
    allowed: [],
  },
  { rule: "nobody when no person is named", authorizable: byPerson, argument: {}, allowed: [] },
  {
    rule: "one of the people and administrators",
    authorizable: byPeople,
    argument: { peopleIds: [member.personId, otherMember.personId] },
    allowed: ["member", "otherMember", "administrator"],
  },
  {
    rule: "the user and administrators",
    authorizable: byUser,
    argument: { userId: member.userId },
    allowed: ["member", "administrator"],
  },
  {
    rule: "who belongs to the community",
    authorizable: byCommunity,
    argument: { of: communityId },
    allowed: ["member", "otherMember", "staff", "administrator"],
  },
  {
    rule: "the owner of all documents",
    authorizable: ownNotifications,
    argument: { ids: [own] },
    allowed: ["member"],
  },
  {
    rule: "nobody when one document is another's",
    authorizable: ownNotifications,
    argument: { ids: [own, foreign] },
    allowed: [],
  },
  {
    rule: "the organisation's staff and administrators",
    authorizable: forOrganizationStaff,
    argument: { organizationId },
    allowed: ["staff", "administrator"],
  },
  {
    rule: "no administrator for an organisation of another event",
    authorizable: forOrganizationStaff,
    argument: { organizationId: "elsewhereElse2345" },
    allowed: [],
  },
  {
    rule: "administrators",
    authorizable: forAdministrators,
    argument: {},
    allowed: ["administrator"],
  },
  {
    rule: "no administrator of one event in another",
    authorizable: forAdministrators,
    argument: { communityId: elsewhere.communityId },
    allowed: [],
  },
];

// The number keeps the method names apart, as in `rule 0` and `rule 1`, while the rule's text
// serves as the title.
describe.each(cases.map((each, number) => ({ ...each, name: `rule ${number}` })))(
  "$rule",
  ({ name, authorizable, argument, allowed }) => {
    const method = new ValidatedMethod<object, string | undefined>({
      name,
      validate: null,
      authorizable,
      // A visitor has no person, so this can be undefined on success. That is why the test below
      // looks for the absence of an error and not for a value.
      run() {
        return this.personId;
      },
    });

    test.each(["visitor", ...ROLES] as const)("%s", async (role) => {
      const client = await event.connect(role === "visitor" ? undefined : role);
      // The case's argument comes last, so its own `communityId` replaces the event's, as in the
      // case of another event's administrator.
      const answer = await client.call(name, { communityId, ...argument });
      if (!allowed.includes(role)) expect(answer).toMatchObject({ error: { error: "permission-denied" } });
      else expect(answer["error"]).toBeUndefined();
    });

    test("the server itself, on nobody's behalf", () => {
      // With neither user nor connection the call counts as the server's own work, and passes even
      // where `allowed` is empty.
      expect(() => method.call({ communityId, ...argument })).not.toThrow();
      // Has no user but does have a connection, which is what sets a visitor apart from the
      // server's own work.
      const visitor = {
        userId: null,
        connection: { id: "v", clientAddress: "", openedAt: 0, httpHeaders: {}, close() {}, onClose() {} },
      };
      if (!allowed.includes("visitor"))
        expect(() => runFor(visitor, () => method.call({ communityId, ...argument }))).toThrow("not allowed");
    });
  },
);

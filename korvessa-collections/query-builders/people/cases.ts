/*
 * Lists the results to expect from queries on two collections, the people of an account and the
 * profiles of a community. The key of a document is also the text that idOf turns into its id, so
 * idOf("staff") finds the person keyed staff. The same key names a different record in each
 * collection. The constants up front tie documents to params, and the updatedAt days give the
 * newest-first order that the searches expect.
 */
import * as people from "korvessa-collections/query-builders/people";
import * as profiles from "korvessa-collections/query-builders/people/profiles";
import { HERE, type QueryCases, day, idOf, twin } from "korvessa-collections/query-builders/query-cases";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * Each doubles as a document id and as a value of userId or personId. The two need not meet in one
 * document: among the people, userId eve expects the person keyed staff, while ids [ada, bob]
 * expects the documents with those keys.
 */
const [ada, bob, eve] = [idOf("ada"), idOf("bob"), idOf("eve")];
/**
 * guest plays several parts: the userId of the removed person, the personId of the staff profile
 * and a role of bob. So userIds [ada, guest] expects only ada, while peopleIds [ada, guest]
 * expects ada and staff.
 */
const [panel, acme, press, guest] = [idOf("panel"), idOf("acme"), idOf("press"), idOf("guest")];

/**
 * The explicit undefined is not the same as leaving communityId out: on the profiles, searchForApi
 * with {} expects four of them, but with communityId: undefined it expects false. Spread account
 * first, so that a find's own keys win.
 */
const account = { communityId: undefined, accountId: HERE };
/**
 * Membership shared by the staff documents of both collections. Among the people it is expected in
 * searchForApi but not in search; among the profiles, includeKorvessaAdmin: true brings it back
 * into search.
 */
const staff = { isKorvessaAdmin: true, isVisible: false };

/**
 * Name search ignores case and accents and takes signs literally: "ÁDA" expects ada and also bob,
 * whose last name is Adams, while "A.a" expects nobody. A profile without membership counts under
 * both values of isVisible, so bob is expected for true and for false. afterUpdatedAt is strict:
 * day(3) leaves out bob, updated on that very day, and expects only ada, from day(4).
 */
export const profilesCases: readonly QueryCases[] = [
  {
    collection: COLLECTIONS_NAMES.PEOPLE,
    queries: people,
    documents: {
      ada: { accountId: HERE, userId: ada, firstName: "Ada", updatedAt: day(1) },
      bob: { accountId: HERE, userId: bob, firstName: "Bob", updatedAt: day(2) },
      staff: { accountId: HERE, userId: eve, firstName: "Stan", membership: staff, updatedAt: day(3) },
      gone: { accountId: HERE, userId: guest, firstName: "Gus", removedAt: day(4), updatedAt: day(4) },
    },
    finds: [
      ["accountId", account, ["ada", "bob", "staff", "gone"]],
      ["accountId", {}, false],
      ["id", { ...account, id: idOf("staff") }, ["staff"]],
      ["id", { ...account, id: idOf(twin("ada")) }, []],
      ["ids", { ...account, ids: [ada, bob] }, ["ada", "bob"]],
      ["userId", { ...account, userId: eve }, ["staff"]],
      ["search", account, ["bob", "ada"]],
      [
        "search",
        {
          ...account,
          searchBy: [{ field: "firstName", value: "a", comparator: "$regex", disjunctive: true }],
        },
        ["ada"],
      ],
      ["search", { ...account, includeKorvessaAdmin: "some" }, false],
      ["searchForApi", account, ["staff", "bob", "ada"]],
      ["searchForApi", { ...account, userIds: [ada, guest] }, ["ada"]],
      ["searchForApi", { ...account, userIds: [] }, []],
      ["selection", { ...account, mode: "total", loggedPersonId: ada }, ["gone", "staff", "bob"]],
      ["selection", { ...account, selected: [ada, bob], loggedPersonId: ada }, ["bob"]],
      ["selection", { ...account, selected: [ada] }, false],
    ],
  },
  {
    collection: COLLECTIONS_NAMES.PEOPLE_PROFILES,
    queries: profiles,
    documents: {
      ada: {
        personId: ada,
        firstName: "Ada",
        lastName: "O'Neill (PhD)",
        meetingsIds: [panel],
        labelsIds: [press],
        points: 5,
        membership: { isVisible: true },
        updatedAt: day(4),
      },
      bob: {
        personId: bob,
        firstName: "Bob",
        lastName: "Adams",
        staffOrganizationId: acme,
        rolesIds: [guest],
        points: 0,
        updatedAt: day(3),
      },
      eve: {
        personId: eve,
        firstName: "Eve",
        lastName: "Stone",
        points: 9,
        membership: { isVisible: false },
        _searchCache: [{ value: "eve stone", tags: ["identity"] }],
        updatedAt: day(2),
      },
      staff: { personId: guest, firstName: "Stan", membership: staff, points: 7, updatedAt: day(1) },
      gone: {
        personId: idOf("gone"),
        firstName: "Adam",
        meetingsIds: [panel],
        removedAt: day(5),
        updatedAt: day(5),
      },
    },
    finds: [
      ["search", {}, ["ada", "bob", "eve"]],
      ["search", { isVisible: true }, ["ada", "bob"]],
      ["search", { isVisible: false }, ["bob", "eve"]],
      ["search", { includeKorvessaAdmin: true, skip: 2 }, ["eve", "staff"]],
      ["search", { name: "ÁDA" }, ["ada", "bob"]],
      ["search", { name: "l (p" }, ["ada"]],
      ["search", { name: "A.a" }, []],
      ["search", { name: "", meetingId: panel }, ["ada"]],
      ["search", { meetingId: panel, organizationId: acme }, ["ada", "bob"]],
      ["search", { personId: eve, peopleIds: [ada] }, ["ada", "eve"]],
      ["search", { peopleIds: [] }, []],
      ["search", { _searchCache: [{ value: "STØNE", tags: ["identity"] }], personId: bob }, ["bob", "eve"]],
      // What holds in any case does not join these alternatives.
      ["search", { meetingId: panel, organizationId: acme, labelsIds: [press] }, ["ada"]],
      ["search", { personId: eve, meetingId: panel, isVisible: true }, ["ada"]],
      ["search", { meetingId: panel, organizationId: acme, excludeIds: [ada] }, ["bob"]],
      ["search", { organizationId: acme, personId: ada, cannotRolesIds: [guest] }, ["ada"]],
      ["search", { personId: { $ne: ada } }, false],
      ["search", { afterUpdatedAt: day(3) }, ["ada"]],
      ["searchForApi", { communityId: undefined, personId: ada }, ["ada", twin("ada")]],
      ["searchForApi", { communityId: undefined }, false],
      ["searchForApi", { organizationId: acme, meetingId: panel }, ["ada", "bob"]],
      ["searchForApi", {}, ["ada", "bob", "eve", "staff"]],
      ["score", {}, ["ada", "eve"]],
      ["score", { isVisible: true, sortBy: [{ field: "points", order: -1 }] }, ["ada"]],
      ["community", {}, ["ada", "bob", "eve", "staff"]],
      ["peopleIds", { peopleIds: [ada, guest] }, ["ada", "staff"]],
      ["peopleIds", { excludeBlank: ["points", "membership"], isVisible: true }, ["ada"]],
      ["personId", { personId: bob }, ["bob"]],
      ["personId", { personId: bob, matchNothing: true }, []],
      ["selection", { selected: [ada, bob], loggedPersonId: ada }, ["bob"]],
      ["selection", { mode: "total", excluded: [bob] }, false],
      ["id", { id: eve }, ["eve"]],
      ["ids", { ids: [eve] }, ["eve"]],
    ],
  },
];

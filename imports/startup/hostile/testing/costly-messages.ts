import type { FilledEvent } from "imports/startup/load-tests/testing/members";
import { range } from "korvessa-vendor/lodash";

const method = (name: string, argument: object) => ({ msg: "method", method: name, params: [argument] });
const subscription = (name: string, terms: object) => ({ msg: "sub", name, params: [terms] });

/** What costs a server most of all that it lets a visitor send. */
export function costlyMessages({ accountId, communityId, siteId, members }: FilledEvent): readonly object[] {
  const scope = { accountId, communityId, siteId };
  const people = { ...scope, collectionName: "people-profiles" };
  const sessions = { ...scope, collectionName: "meetings" };
  const containing = (field: string, count: number, more: object = {}) =>
    range(count).map((number) => ({ field, value: `zz${number}`, comparator: "$regex", ...more }));
  // Each stays just below what a visitor may send at once.
  const ids = range(5000).map((number) => String(number).padStart(17, "a"));
  return [
    method("meta/counts", { ...people, searchBy: containing("lastName", 50, { disjunctive: true }) }),
    method("meta/counts", { ...people, searchBy: containing("searchAll", 50, { disjunctive: true }) }),
    method("meta/counts", {
      ...people,
      _searchCache: range(100).map((number) => ({ value: `${"zz".repeat(450)}${number}` })),
    }),
    method("meta/counts", { ...people, searchBy: containing("bio", 1) }),
    method("meta/counts", {
      ...people,
      searchBy: [{ field: "firstName", value: "e", comparator: "$regex" }],
    }),
    method("meta/counts", { ...sessions, searchBy: containing("description", 50, { disjunctive: true }) }),
    method("meta/counts", { ...people, ids }),
    subscription("people/profiles#bySearch", scope),
    subscription("people/profiles#bySearch", { ...scope, sortBy: [{ field: "bio", order: 1 }], limit: 20 }),
    subscription("people/profiles#bySearch", { ...scope, excludeIds: ids }),
    subscription("people/profiles#byPeopleIds", {
      ...scope,
      peopleIds: members.slice(0, 5000).map(({ personId }) => personId),
    }),
    subscription("extraInitialData", scope),
    subscription("meetings/meetings#appBySearch", scope),
    method("users.signUp", { ...scope, email: "a@example.org", password: "long enough" }),
    method("login", { user: "nobody", password: "guess" }),
    method("communication/sendPasswordReset", { ...scope, email: "maya@example.com" }),
    method("offline/documents#fetch", people),
    method("nothing", { text: "x".repeat(100_000) }),
    method("users.signUp", Object.fromEntries(range(10_000).map((number) => [`a${number}`, 1]))),
  ];
}

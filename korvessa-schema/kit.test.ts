/*
 * Tests the building blocks from which the schemas are put together: the field factories, the
 * mixins and the conditional rules. One table covers cleaning, which rewrites values before they
 * are stored, and another covers checking, which only names the faults. The tests after them deal
 * with what does not fit a row: the limit on reported faults, ids for list items, address texts
 * and keys with a special meaning to JavaScript or the database. The small schemas and the two
 * instants at the top are shared by many rows.
 */
import labelSchema, { type Label } from "korvessa-schema/models/labels/label";
import attributeSchema from "korvessa-schema/models/profiles/attribute";
import {
  type CleanOptions,
  type FieldOptions,
  Id,
  type Schema,
  schema,
} from "korvessa-platform/schema/schema";
import { fileSchema } from "korvessa-schema/types/file";
import {
  communityOwned,
  domainSlug,
  email,
  hasEmail,
  identifiable,
  key,
  localizedDateTime,
  methodCreate,
  methodUpdate,
  timeZone,
} from "korvessa-schema/types/helpers";
import { breakpoints, size } from "korvessa-schema/types/helpers/attribute-types";
import { dateTimeDuration } from "korvessa-schema/types/helpers/date-time-duration";
import { sluggify, sluggifyUnique, subdomainify } from "korvessa-schema/types/helpers/domain-slug";
import { dateInterval } from "korvessa-schema/types/helpers/interval";
import { rteContent } from "korvessa-schema/types/helpers/rte-content";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import route from "korvessa-schema/types/route";
import { searchEntry } from "korvessa-schema/types/search-cache";
import sortBy from "korvessa-schema/types/sort-by";
import streetAddress from "korvessa-schema/types/street-address";
import styleAttributes from "korvessa-schema/types/style-attributes";
import { exclusiveWith, mustComeAfter, randomId, requiredWhenUnset } from "korvessa-schema/utils/custom";
import { fromJSON } from "korvessa-schema/utils/persistence";
import { expect, expectTypeOf, test } from "vitest";

// The comparison is made by the type checker; when the test merely runs, it does nothing.
test("the type of a document comes together from its own fields, factories and mixins", () => {
  // The types must be equal, not just assignable, so a field added to the label or to one of its
  // mixins has to be added here too.
  expectTypeOf<Label>().toEqualTypeOf<{
    name: string;
    collectionName: "people-profiles" | "organizations-profiles" | "meetings" | "surveys-answers";
    usedCount?: number | undefined;
    isSystem?: boolean | undefined;
    color?: string | undefined;
    maxQuantityOfPrivateMeetings?: number | undefined;
    isExclusiveOnMyAgenda?: boolean | undefined;
    addToAttributeSuggestedLabels?: boolean | undefined;
    position?: number | undefined;
    labelSetId?: string | undefined;
    labelSet?: object | undefined;
    key?: string | undefined;
    createdAt?: Date | undefined;
    updatedAt?: Date | undefined;
    isSample?: boolean | undefined;
    isRemovable?: boolean | undefined;
    removedAt?: Date | undefined;
    needsToBeCounted?: boolean | undefined;
    communityId: string;
  }>();
});

/**
 * Seventeen letters, the length of an id. The checking table refuses sixteen, and also seventeen
 * that begin with a small l, so both length and alphabet count.
 */
const ID = "aaaaaaaaaaaaaaaaa";
/**
 * With this the given object is the document itself.
 */
const insert: CleanOptions = { write: "insert" };
/**
 * With this the given object is a modifier, and its fields stand below operators such as $set and
 * $unset.
 */
const update: CleanOptions = { write: "update", isModifier: true };

const named = schema({ name: { type: String, optional: true } });
/**
 * The key follows the name: "Speaker Bio" gives "speakerBio" on insert, and a $set of "New Name"
 * brings "newName" with it. On insert a key that is given wins over the name.
 */
const keyed = named.extend(key({ setFrom: "name" }));
/**
 * A local day and time in _startsAt and the zone in _timeZone become one instant in startsAt, and
 * neither helper field is left in the result. Without a zone nothing is converted, and a startsAt
 * that is given stays.
 */
const startsAt = localizedDateTime("startsAt", { optional: true }).extend(
  timeZone("_timeZone", { optional: true, virtual: true }),
);
/**
 * The same instant as 09:30 AM in New York, which is five hours behind UTC in January.
 */
const start = new Date("2024-01-15T14:30:00Z");
/**
 * The flag decides about an end that is given: with false it is kept, with true it is worked out
 * anew and dropped when there is no start.
 */
const lasting = (override: boolean): Schema<object> =>
  schema({ startsAt: { type: Date, optional: true }, duration: { type: Number, optional: true } }).extend(
    dateTimeDuration("endsAt", { override }),
  );
/**
 * Start plus the 45 minutes that the duration row uses: 14:30 becomes 15:15.
 */
const end = new Date("2024-01-15T15:15:00Z");

test.each<[string, Schema<object>, CleanOptions, object, object]>([
  ["e-mail addresses in lower case", email(), insert, { email: "Ada@Ex.org" }, { email: "ada@ex.org" }],
  [
    "one address in place of several",
    hasEmail(),
    insert,
    { email: { address: "A@b.org" }, emails: [{ address: "c@d.org" }] },
    { email: { address: "a@b.org" }, emails: [{ address: "a@b.org" }] },
  ],
  [
    "no address in the place of the others",
    hasEmail(),
    update,
    { $unset: { email: "" } },
    { $unset: { email: "" } },
  ],
  [
    "a key made from the name",
    keyed,
    insert,
    { name: "Speaker Bio" },
    { name: "Speaker Bio", key: "speakerBio" },
  ],
  ["a key that is given", keyed, insert, { name: "A", key: "b" }, { name: "A", key: "b" }],
  [
    "a key that follows the name",
    keyed,
    update,
    { $set: { name: "New Name" } },
    { $set: { name: "New Name", key: "newName" } },
  ],
  [
    "the key of a system label only",
    labelSchema,
    insert,
    { name: "A", isSystem: false, addToAttributeSuggestedLabels: true },
    { name: "A", isSystem: false, usedCount: 0, isRemovable: true },
  ],
  [
    "a permanent key",
    labelSchema,
    update,
    { $set: { name: "B", isSystem: true } },
    { $set: { name: "B", isSystem: true } },
  ],
  [
    "a local time as an instant",
    startsAt,
    insert,
    { _startsAt: { date: "2024-01-15", time: "09:30 AM" }, _timeZone: "America/New_York" },
    { startsAt: start },
  ],
  [
    "the start of a day",
    startsAt,
    update,
    { $set: { _startsAt: { date: "2024-01-15" }, _timeZone: "Europe/Berlin" } },
    { $set: { startsAt: new Date("2024-01-14T23:00:00Z") } },
  ],
  ["no time when none is left", startsAt, insert, { _startsAt: {}, _timeZone: "UTC" }, { startsAt: null }],
  [
    "a time without a zone as it is",
    startsAt,
    insert,
    { startsAt: start, _startsAt: { date: "2020-01-01" } },
    { startsAt: start },
  ],
  [
    "an end from the duration",
    lasting(false),
    insert,
    { startsAt: start, duration: 45 },
    { startsAt: start, duration: 45, endsAt: end },
  ],
  ["an end that is given", lasting(false), insert, { endsAt: end }, { endsAt: end }],
  ["no end without a start", lasting(true), update, { $set: { endsAt: end } }, {}],
  [
    "a custom address without a type as none",
    route,
    insert,
    { customUrl: "/a" },
    { type: "ROUTE", customUrl: null },
  ],
  [
    "the target of a custom address",
    route,
    insert,
    { type: "CUSTOM_URL", customUrl: "/a", pageRouteId: ID },
    { type: "CUSTOM_URL", customUrl: "/a", pageRouteId: null },
  ],
  [
    "an order given as text",
    sortBy(),
    insert,
    { _sortBy: "name:1" },
    { sortBy: [{ field: "name", order: 1 }] },
  ],
  ["a descending order", sortBy(), insert, { _sortBy: "name" }, { sortBy: [{ field: "name", order: -1 }] }],
  [
    "an order for entries without",
    sortBy(),
    insert,
    { sortBy: [{ field: "a" }] },
    { sortBy: [{ field: "a", order: -1 }] },
  ],
  [
    "links with their scheme",
    fromJSON([{ name: "site", type: "Links" }]),
    insert,
    { site: ["a.org/b", "HTTPS://c.org"] },
    { site: ["http://a.org/b", "HTTPS://c.org"] },
  ],
  [
    "no flags that only ask for defaults",
    attributeSchema,
    insert,
    { type: "Number", isRating: true },
    { type: "Number" },
  ],
])("cleaning gives %s", (_, described, options, given, expected) => {
  // toEqual wants every key of the result, so a leftover helper field fails the row. It tells null
  // from a missing key, and so rows such as startsAt: null must spell it out.
  expect(described.clean(given, options)).toEqual(expected);
});

/**
 * Puts the field to be tested beside an optional b, which a condition can ask about. In the last
 * row b is not set, so optional comes out false and a is required.
 */
const text = (options: FieldOptions): Schema<object> =>
  schema({ a: { type: String, ...options }, b: { type: String, optional: true } });
/**
 * Exactly one of the two must be given. With neither, each asks for itself; with both, only can is
 * refused, because it alone carries the exclusive rule.
 */
const choice = schema({
  can: { type: String, ...requiredWhenUnset("cannot"), ...exclusiveWith("cannot") },
  cannot: { type: String, ...requiredWhenUnset("can") },
});
/**
 * The fault falls on the later field: from 15:15 to 14:30 is reported under to.
 */
const period = schema({ from: Date, to: { type: Date, ...mustComeAfter("from") } });

// Each row has a schema, the values and the expected faults, where an empty text means none. Many
// rows come in pairs around a limit: the slug "a" is refused and "ab" passes, and a body of 100001
// characters is one too long. An interval may start and end at the same instant, while an end
// before the start is refused. A body that holds only an image is not empty, but "<p></p>" is.
test.each<[Schema<object>, object, string]>([
  [identifiable("labelsIds", { multiple: true }), { labelsIds: [] }, ""],
  [identifiable("labelsIds", { multiple: true }), { labelsIds: ["a".repeat(16)] }, "labelsIds.0: regEx"],
  [identifiable(), {}, "_id: required"],
  [communityOwned(true), {}, ""],
  [communityOwned(), {}, "communityId: required"],
  [scopedSchema, {}, ""],
  [scopedSchema, { communityId: `l${ID.slice(1)}` }, "communityId: regEx"],
  [email("mail", { optional: false }), {}, "mail: required"],
  [domainSlug("slug", "name"), { slug: "a" }, "slug: invalidSubdomain"],
  [domainSlug("slug", "name"), { slug: "ab" }, ""],
  [schema(dateInterval()), { startsAt: start, endsAt: start }, ""],
  [schema(dateInterval()), { startsAt: end, endsAt: start }, "endsAt: startAtAfterEndsAt"],
  [rteContent("body"), { body: "<p></p>" }, "body: required"],
  [rteContent("body"), { body: "a".repeat(100_001) }, "body: maxString"],
  [rteContent("body"), { body: '<img src="/a.png">' }, ""],
  [timeZone("zone", {}), {}, "zone: required"],
  [timeZone(), { timeZone: "Europe/Atlantis" }, "timeZone: notAllowed"],
  [schema({ a: size() }), { a: "calc(100% - 10PX)" }, ""],
  [schema({ a: size() }), { a: "12" }, "a: regEx"],
  [
    schema({ a: breakpoints() }),
    { a: { mobile: "1px", tablet: "1px", laptop: "1px" } },
    "a.desktop: required",
  ],
  [styleAttributes, { fontSize: "NONE", borderWidth: "0 0 1px 0", backgroundColor: "transparent" }, ""],
  [
    styleAttributes,
    { fontSize: "1px} body{display:none", alignment: "middle" },
    "fontSize: regEx, alignment: notAllowed",
  ],
  [streetAddress, { state: "CA", zip: "12345" }, ""],
  [streetAddress, { state: "ca", zip: "123456" }, "state: notAllowed, zip: regEx"],
  [fileSchema, { url: "files/report.pdf" }, ""],
  [fileSchema, { url: "report.pdf", filename: "a" }, "url: regEx, filename: minString"],
  [fileSchema, { url: " java\tscript:alert(1)//x" }, "url: regEx"],
  [searchEntry(), { value: "a", ref: "my ref", _id: ID }, "ref: regEx"],
  [searchEntry(true), { value: "a" }, ""],
  [methodCreate(named), { doc: { other: 1 } }, "doc.other: keyNotInSchema"],
  [methodCreate(), { doc: { other: 1 } }, ""],
  [methodUpdate(), { selector: { _id: "a" }, changes: {} }, "selector._id: regEx"],
  [choice, {}, "can: required, cannot: required"],
  [choice, { can: "a", cannot: "b" }, "can: notAllowed"],
  [choice, { cannot: "b" }, ""],
  [period, { from: end, to: start }, "to: startAtAfterEndsAt"],
  [
    fromJSON([
      { name: "rating", type: "Rating" },
      { name: "tags", type: "Labels" },
    ]),
    { tags: 1 },
    "tags: keyNotInSchema, rating: required",
  ],
  [text({ optional: ({ sibling }) => sibling("b").isSet }), {}, "a: required"],
])("%# checking refuses what is wrong", (described, given, expected) => {
  // The order of the faults counts too: in the row with tags and rating the unknown key comes
  // before the missing field.
  expect(
    described
      .errors(given)
      .map(({ name, type }) => `${name}: ${type}`)
      .join(", "),
  ).toBe(expected);
});

test("of a value that is wrong in very many places only some faults are told", () => {
  // 5000 entries whose keys, "unknown0" to "unknown4999", serve first as undeclared fields and
  // then as malformed ids.
  const wrong = Object.fromEntries(Array.from({ length: 5000 }, (_, number) => [`unknown${number}`, 1]));
  const list = schema({ ids: Array, "ids.$": Id });
  // The empty list is right, so all the faults come from unknown keys, and 100 of the 5000 are
  // told.
  expect(list.errors({ ids: [], ...wrong })).toHaveLength(100);
  // Now the faults lie in the items, each text being shorter than an id; the limit holds there as
  // well.
  expect(list.errors({ ids: Object.keys(wrong) })).toHaveLength(100);
});

test("items of a list get ids of their own and keep them", () => {
  const list = schema({ items: Array, "items.$": schema({ _id: randomId(), text: String }) });
  // One item comes without an id and one with, to show both sides in a single call.
  const { items } = list.parse({ items: [{ text: "a" }, { text: "b", _id: ID }] });
  expect(items).toEqual([
    { text: "a", _id: expect.stringMatching(/^\w{17}$/) },
    { text: "b", _id: ID },
  ]);
  // A pushed item is new, so it gets an id as well, though it comes through an operator and not in
  // a list.
  expect(list.clean({ $push: { items: { text: "c" } } }, update)).toMatchObject({
    $push: { items: { _id: items[0] && expect.any(String) } },
  });
  // A path into an item changes one that exists. If cleaning added an _id here, the edit would
  // give the item a new identity.
  expect(list.clean({ $set: { "items.0.text": "d" } }, update)).toEqual({ $set: { "items.0.text": "d" } });
});

test("texts become parts of addresses, unique ones when asked", () => {
  // Characters outside the plain alphabet vanish without a substitute: "Café & Bar" loses é and &,
  // and two hyphens remain where the & stood, while "a - b" ends with one.
  expect(["My Company, Inc.", "a - b", "Café & Bar"].map((name) => sluggify(name))).toEqual([
    "my-company-inc",
    "a-b",
    "caf--bar",
  ]);
  // The hyphen at the start goes and the one at the end stays; blanks are removed, not turned into
  // hyphens.
  expect(subdomainify("- My  Company-")).toBe("mycompany-");
  // The callback compares before it counts down, so it sees 2, 1 and 0 and accepts the third
  // proposal.
  let refusals = 2;
  // The accepted proposal carries two extra characters after the two refusals.
  expect(sluggifyUnique("abc", () => refusals-- === 0)).toMatch(/^abc[2-9a-z]{2}$/);
  // No ending is a 1.
  const taken = new Set(["1".repeat(25)]);
  // Only 25 ones are taken, yet the result is 24 ones and an ending. So the text is cut to 25
  // characters, and the ending replaces the last one instead of making it longer.
  expect(sluggifyUnique("1".repeat(30), (slug) => !taken.has(slug))).toMatch(/^1{24}[2-9a-z]$/);
});

test("keys that objects inherit or that look like operators are data, or nothing", () => {
  // Declares only data, whose content is open, and name, so a key is judged differently at the top
  // and inside data.
  const free = schema({ data: { type: Object, optional: true }, name: { type: String, optional: true } });
  // Has to come from JSON.parse, which makes "__proto__" an ordinary key of the object; in an
  // object literal it would set the prototype instead.
  const hostile: object = JSON.parse(
    '{"constructor":1,"$where":"x","toString":{"a":1},"__proto__":{"name":"x"}}',
  );
  // None of these keys is declared, so nothing remains. A lookup that followed inherited
  // properties would take constructor or toString for a field, or find the name "x".
  expect(free.clean(hostile)).toEqual({});
  // Inside data the same kind of keys is plain content and must survive unchanged.
  expect(free.clean({ data: { $where: "x", constructor: 1 } })).toEqual({
    data: { $where: "x", constructor: 1 },
  });
  // Both paths lead through a prototype, so they are dropped, and the $set that is left empty goes
  // with them.
  expect(free.clean({ $set: { "data.__proto__.a": 1, "constructor.prototype": 1 } }, update)).toEqual({});
  // As a key within open data, "__proto__" is not dropped in silence: cleaning throws and names
  // it.
  expect(() => free.clean({ data: hostile })).toThrow("__proto__");
});

/*
 * Pins down the behaviour of lookups and small helpers among the constants, chiefly at their
 * edges: missing input, unknown values and names that objects inherit. Each test calls the real
 * tables and functions with literal input and shares no state with the others. Several
 * expectations are texts that users read, so rewording a label or sentence means changing it here
 * too.
 */
import { expect, test } from "vitest";
import { AGENDA_VIEWS_TYPES_BY_VALUE, getAgendaView } from "./agenda";
import { JOB_STATUS, getStatusByValue } from "./jobs/status";
import { LEAD_INTERACTIONS_TYPES } from "./leads";
import { getComparatorsByAttributeFilterType, onEnter } from "./list-filter";
import { PRIVATE_MEETING_ROLES, PRIVATE_MEETING_STATUS_BY_ROLES } from "./private-meeting";
import { ROLES_KEYS_CONFIG } from "./roles";
import { STYLE_SETTING_FONTS_OPTIONS } from "./style-setting-fonts";

test("a filter offers its own comparator, else those of its type", () => {
  const offered = (filter?: { filterType?: string; comparator?: string }): string[] =>
    getComparatorsByAttributeFilterType(filter).map(({ key, text }) => `${text} ${key}`);
  expect(offered()).toEqual([]);
  // A filter without a type still gets the general comparators; only a missing filter gets none.
  expect(offered({})).toEqual(["Equals $eq", "Not Equals $ne", "Contains $regex"]);
  // For a date, the text "Equals" stands for `$gte`, so text and operator must not be assumed to
  // match.
  expect(offered({ filterType: "Date" })).toEqual(["Equals $gte"]);
  // The filter's own comparator replaces the list of its type instead of joining it.
  expect(offered({ filterType: "Boolean", comparator: "$exists" })).toEqual(["Is $exists"]);
});

test("only the Enter key is answered, and does not submit the form around", () => {
  // Both callbacks write to one log, so the last expectation also proves their order: the default
  // is prevented before the handler runs.
  const happened: string[] = [];
  const handle = onEnter(() => happened.push("called"));
  const press = (key: string): void => handle({ key, preventDefault: () => happened.push("prevented") });
  press("a");
  expect(happened).toEqual([]);
  press("Enter");
  expect(happened).toEqual(["prevented", "called"]);
});

test("a list without an agenda view, or with an unknown one, reads as tiles", () => {
  const tiles = { isTileKind: true, paginable: true, minDayCount: 1, maxDayCount: 21 };
  for (const view of [undefined, null, "tiles", "weekly"]) expect(getAgendaView(view)).toMatchObject(tiles);
  // Indexing an object with `undefined` reads the key "undefined"; the entry found there has no
  // `value`.
  expect(AGENDA_VIEWS_TYPES_BY_VALUE[String(undefined)]).not.toHaveProperty("value");
  expect(getAgendaView("calendar").isTileKind).toBe(false);
});

test("a job's status gives its flags, an unknown one none", () => {
  // `toBe` asks for the very entry of the table. The lookup goes by the stored "paused", not by
  // the key `PAUSE`.
  expect(getStatusByValue("paused")).toBe(JOB_STATUS.PAUSE);
  expect(getStatusByValue("ready").isReady).toBe(true);
  // Plain objects inherit `constructor`, so a careless lookup would return a function here instead
  // of the empty state.
  expect(getStatusByValue("constructor")).toEqual({});
});

test("each role of a private meeting tells the answer to its invitation", () => {
  expect(PRIVATE_MEETING_ROLES.map((role) => PRIVATE_MEETING_STATUS_BY_ROLES[role]?.value)).toEqual([
    "accepted",
    "accepted",
    "accepted",
    "tentative",
    "declined",
  ]);
  expect(PRIVATE_MEETING_STATUS_BY_ROLES["canceled"]).toBeUndefined();
});

test("the trade-show host can be removed only while the community has no trade show", () => {
  const community = (isEnabled: boolean) => ({ isSomeFeatureEnabled: () => isEnabled });
  const { isAllowedToRemove } = ROLES_KEYS_CONFIG.tradeShowHost;
  // With a trade show the answer is false, without one true. Were the rule missing, the optional
  // call would give `undefined` and fail the test.
  expect([true, false].map((isEnabled) => isAllowedToRemove?.(community(isEnabled)))).toEqual([false, true]);
});

test("custom fonts stand first, by name or else by file, in quotes", () => {
  const groups = STYLE_SETTING_FONTS_OPTIONS([{ name: "Brand Sans" }, { filename: "brand.sans.woff" }]);
  expect(groups.map(({ key }) => key)).toEqual(["customFonts", "systemFonts", "miscFonts"]);
  // A file name is cut at its first dot, so "brand.sans.woff" gives 'brand' and not 'brand.sans'.
  expect(groups[0]?.children).toEqual(["'Brand Sans'", "'brand'"]);
  // An empty list keeps the custom group, without children; leaving the argument out yields just
  // two groups.
  expect(STYLE_SETTING_FONTS_OPTIONS([])[0]?.children).toEqual([]);
  expect(STYLE_SETTING_FONTS_OPTIONS()).toHaveLength(2);
});

test.each([
  ["SELF_SCANNED", "Hi", "Self-scanned on May 2 with the message: Hi"],
  ["SELF_SCANNED", undefined, "Self-scanned on May 2 without a message."],
  ["REQUEST", "Call me", 'Left their card on May 2 with the message: "Call me"'],
] as const)("a lead's history tells of %s with %s", (type, message, sentence) => {
  expect(LEAD_INTERACTIONS_TYPES[type].highlightedMessage("May 2", message)).toBe(sentence);
});

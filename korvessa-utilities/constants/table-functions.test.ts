/*
 * Checks small decisions taken over plain records, such as whether a refresh is due or which
 * layout section id applies, and the patterns that find component tokens in text. The container,
 * layout and route tests gather their answers in one array, so an answer's position ties it to its
 * case. The token test reads in two steps: the attribute text captured by the first pattern is the
 * input of the second.
 */
import { shortest } from "korvessa-platform/testing/measuring";
import { getActiveCommunityTypesValues } from "korvessa-utilities/constants/community-types";
import { shouldUpdateMetrics } from "korvessa-utilities/constants/metrics";
import { hasRouteFieldRequiredConfig } from "korvessa-utilities/constants/routes";
import { TOKEN_TYPES } from "korvessa-utilities/constants/tokens";
import { getCustomOrMainLayoutSectionId } from "korvessa-utilities/constants/widgets";
import { expect, test } from "vitest";

/**
 * A negative number gives a time ahead: minutesAgo(-60) is an hour from now, which lets an event
 * that began an hour ago still be on.
 */
const minutesAgo = (minutes: number): Date => new Date(Date.now() - minutes * 60_000);

test.each([
  ["nothing is known", {}, true],
  ["it was just done", { lastMetricsUpdate: minutesAgo(4) }, false],
  ["it was done long ago", { lastMetricsUpdate: minutesAgo(61) }, true],
  ["it has just failed", { lastMetricsUpdate: minutesAgo(61), lastMetricsError: minutesAgo(1) }, false],
  [
    "its failure tells no time",
    { lastMetricsUpdate: minutesAgo(61), lastMetricsError: "Error: timeout 5000" },
    true,
  ],
  [
    "its failure tells one",
    { lastMetricsUpdate: minutesAgo(61), lastMetricsError: `${minutesAgo(1).toISOString()} Error` },
    false,
  ],
  [
    "the event is on",
    { startsAt: minutesAgo(60), endsAt: minutesAgo(-60), lastMetricsUpdate: minutesAgo(6) },
    true,
  ],
  ["it runs", { isUpdatingMetrics: true, lastMetricsRequest: minutesAgo(9) }, false],
  ["it has run for too long", { isUpdatingMetrics: true, lastMetricsRequest: minutesAgo(11) }, true],
])("when %s, a refresh of the figures is due: %j gives %s", (_, community, isDue) => {
  expect(shouldUpdateMetrics({ community })).toBe(isDue);
});

test("an account's container is offered only where it can be one", () => {
  const record = (isContainer: boolean, hasContainer: boolean) => ({
    isAccountContainer: () => isContainer,
    hasContainer: () => hasContainer,
  });
  const count = (given: Parameters<typeof getActiveCommunityTypesValues>[0]) =>
    getActiveCommunityTypesValues(given).length;
  // The same record counts differently by role: with both answers false it gives 1 as `community`
  // but 2 as `editedCommunity`. The third case shows that an edited community which is itself a
  // container keeps both types, although it also has a container.
  expect([
    count({}),
    count({ community: record(false, false) }),
    count({ community: record(false, true), editedCommunity: record(true, true) }),
    count({ editedCommunity: record(false, false) }),
    count({ editedCommunity: record(false, true) }),
  ]).toEqual([2, 1, 2, 2, 1]);
});

test("a page may have its own copy of a layout section", () => {
  const page = { customLayoutSections: [{ mainLayoutSectionId: "a", customLayoutSectionId: "b" }] };
  expect([
    getCustomOrMainLayoutSectionId(page, "a"),
    getCustomOrMainLayoutSectionId(page, "c"),
    getCustomOrMainLayoutSectionId({}, "a"),
  ]).toEqual(["b", "c", "a"]);
});

test("a route needs what its type needs", () => {
  // Without a type a page route is enough. CUSTOM_URL ignores the page route and asks for
  // `customUrl`, and a missing field counts as not configured.
  expect([
    hasRouteFieldRequiredConfig({ pageRouteId: "r" }),
    hasRouteFieldRequiredConfig({ type: "CUSTOM_URL", pageRouteId: "r" }),
    hasRouteFieldRequiredConfig({ type: "CUSTOM_URL", customUrl: "/a" }),
    hasRouteFieldRequiredConfig(undefined),
  ]).toEqual([true, false, true, false]);
});

test("component tokens are found with their parts, in hostile text too", () => {
  const { regex, optionsRegex, friendlyRegex } = TOKEN_TYPES.COMPONENT;
  const text = 'a <p-link-button href="/x?y=1" class="b">Go on</p-link-button> <p-auth-link-button/>';
  // `matchAll` works on a copy of the pattern, so the shared one keeps its `lastIndex`. The short
  // form at the end of the text is no match here, because a slash stands before its closing
  // bracket.
  const [token] = text.matchAll(regex);
  expect(token?.slice(1)).toEqual(["p-link-button", ' href="/x?y=1" class="b"', "Go on"]);
  const options = Array.from((token?.[2] ?? "").matchAll(optionsRegex), ([, , name, value]) => [name, value]);
  expect(options).toEqual([
    ["href", "/x?y=1"],
    ["class", "b"],
  ]);
  expect(Array.from(text.matchAll(friendlyRegex), ([, name]) => name)).toEqual(["p-auth-link-button"]);

  const readHostile = () => {
    for (const piece of ["<p-a", '<p-a b="c"', "a", "<p-a>", " ", '<p-a a="']) {
      const hostile = piece.repeat(10_000 / piece.length);
      // `match` with a global pattern writes `lastIndex`, which would throw on a frozen RegExp;
      // `table` freezes only arrays and plain objects, so these patterns stay usable.
      for (const pattern of [regex, optionsRegex, friendlyRegex]) hostile.match(pattern);
    }
  };
  expect(shortest(readHostile, 100)).toBeLessThan(100);
});

/*
 * Checks the hero by compiling its sheet for a theme and some user settings and looking for exact
 * pieces of the resulting text.
 */
import { compileSheet } from "korvessa-styles/sheets/compile";
import { styleContextFor } from "korvessa-styles/styles/testing";
import type { Surroundings } from "korvessa-styles/styles/testing";
import hero from "korvessa-styles/styles/widgets/hero";
import { expect, test } from "vitest";

// The title size follows from the theme's 54px: 54 / 1.25 = 43.2 at the tablet limit. The last
// case finds the title's colour by the margin-bottom:0 directly before it, so changing the order
// of those two properties breaks the test.
test.each<[what: string, surroundings: Surroundings, rules: readonly string[]]>([
  [
    "is as large as its page allows, and its texts as well",
    { theme: "BLUE_ROCK" },
    [
      ".section.m-large{min-height:550px;}",
      '.group-layout[max-width~="1000px"] .section.m-large{min-height:475px;}',
      '.group-layout[max-width~="500px"] .section.m-large{min-height:400px;}',
      '.group-layout[max-width~="1000px"] .title{font-size:43.2px;}',
    ],
  ],
  [
    "has the height that people have set on every page",
    { own: { minHeight: "300px" } },
    ['.group-layout[max-width~="500px"] .section.m-large{min-height:300px;}'],
  ],
  [
    "has texts that can be read on the background that people have set",
    { theme: "BIG_BUSINESS", own: { backgroundColor: "#101010" } },
    ["background-color:#101010;", "margin-bottom:0;color:#fff;"],
  ],
])("a hero %s", (_what, surroundings, rules) => {
  // Cases that name no theme run in GREENCON.
  const { theme = "GREENCON" } = surroundings;
  const sheet = hero("styles")[theme](styleContextFor(hero, surroundings));
  // Class names are left as the part names, so that the expected rules can say .section and
  // .title.
  const { text } = compileSheet(sheet, (part) => part);
  for (const rule of rules) expect(text).toContain(rule);
});

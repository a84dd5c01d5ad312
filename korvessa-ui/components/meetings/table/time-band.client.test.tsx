/*
 * Checks that a time band registers its heading under its name, and empties that reference when it
 * is taken off the page.
 */
import type { AgendaManager } from "korvessa-ui/components/meetings/agenda-manager";
import { TimeBand } from "korvessa-ui/components/meetings/table/time-band";
import { ElementRefs } from "korvessa-ui/composers/paginable/element-refs";
import { openPage } from "korvessa-ui/testing";
import { expect, test } from "vitest";

const { page, draw } = openPage();

test("a list finds the band of a time, and lets it go with its meetings", () => {
  const refs = new ElementRefs();
  const buildTimeHeadingRef: AgendaManager["buildTimeHeadingRef"] = (...given) =>
    refs.build("time-heading", ...given);
  draw(<TimeBand name="eleven" PaginableManager={{ buildTimeHeadingRef }} />);
  // The reference is held from before the removal, so the last check reads the very object the
  // band has to empty.
  const found = refs.get("time-heading", { name: "eleven" });
  expect(found?.current).toBe(page.querySelector("h3"));
  draw(null);
  expect(found?.current).toBeNull();
});

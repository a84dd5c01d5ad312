/*
 * Tests how far the list is scrolled so that a group comes to stand just below its headings.
 * Positions and heights are fixed by hand, so the expected numbers follow from them and not from a
 * real layout.
 */
import { DATE_HEADING, TIME_HEADING } from "korvessa-ui/components/paginable/agenda";
import { scrollToGroup } from "korvessa-ui/components/paginable/jumps";
import { ElementRefs } from "korvessa-ui/composers/paginable/element-refs";
import type { CommonManager } from "korvessa-ui/composers/paginable/manager";
import { expect, test, vi } from "vitest";

const refs = new ElementRefs();
const put = (type: string, name: string, top: number, height: number, stickyTop = ""): void => {
  const element = document.createElement("div");
  Object.assign(element.style, stickyTop ? { position: "sticky", top: stickyTop } : { overflowY: "auto" });
  vi.spyOn(element, "getBoundingClientRect").mockReturnValue(new DOMRect(0, top, 100, height));
  document.body.append(element);
  refs.build(type, { name }).current = element;
};

// The group lies at 400 in a list at 0. Taking off the hour's 30 gives 370, and its sticky offset
// of 50 gives 320. With the day as outermost heading, 400 - 30 - 50 is 320 and its own offset adds
// nothing.
test.each([
  ["an hour stands below the day that sticks over it", [TIME_HEADING], "50px", 320],
  ["an hour whose day has scrolled away stands at the top", [TIME_HEADING], "0px", 370],
  ["a day stands with its first hour over its meetings", [TIME_HEADING, DATE_HEADING], "50px", 320],
])("%s", (_what, types, topOfHour, position) => {
  put("list", "root", 0, 300);
  put("group", "nine", 400, 200);
  put(TIME_HEADING, "nine", 370, 30, topOfHour);
  put(DATE_HEADING, "nine", 320, 50, "0px");
  const scrollFromTopList = vi.fn(() => true);
  const getRef: CommonManager["getRef"] = ({ type, ...element }) => refs.get(type, element);
  scrollToGroup({ getRef, scrollFromTopList }, "nine", types);
  expect(scrollFromTopList).toHaveBeenCalledWith(position);
});

/*
 * Checks where a list stands after it opens, and after items at or above the reader's place move
 * or go. Positions are set by hand: an element answers with a fixed rectangle, and a new scrollTop
 * moves none of them. The place must be read before the elements move, since restoring compares it
 * with where they are afterwards.
 */
import { ElementRefs } from "korvessa-ui/composers/paginable/element-refs";
import { ListScroll } from "korvessa-ui/composers/paginable/list-scroll";
import { expect, test, vi } from "vitest";

function startList() {
  const refs = new ElementRefs();
  // A second call with the same type and name keeps the element and gives it a new top, which is
  // how the tests move things. Each is 50 high.
  const put = (type: string, name: string, top: number, position = ""): HTMLElement => {
    const element = refs.get(type, { name })?.current ?? document.createElement("div");
    if (!(element instanceof HTMLElement)) throw new Error(`The ${type} is no element`);
    element.style.position = position;
    vi.spyOn(element, "getBoundingClientRect").mockReturnValue(new DOMRect(0, top, 100, 50));
    document.body.append(element);
    refs.build(type, { name }).current = element;
    return element;
  };
  const scroll = new ListScroll(refs, false, { onLoader: vi.fn(), onScroll: vi.fn() });
  return { put, scroll };
}

test("a reader's place is the first item in view, not the heading that sticks over it", () => {
  const { put, scroll } = startList();
  put("day", "sunday", 0, "sticky");
  put("item", "above", -60);
  put("item", "opening", 10);
  // "above" ends at -60 + 50 = -10, out of view.
  expect(scroll.first(["item", "day"])?.name).toBe("opening");
  // This heading does not stick and lies at 5, before the item at 10, so it counts.
  put("day", "monday", 5);
  expect(scroll.first(["item", "day"])?.name).toBe("monday");
});

// The time heading lies at 90. If it sticks 40 below the top, the list opens at 90 - 40 = 50. The
// item then moves from 140 to 640, which adds 500 to each position.
test.each([
  ["in its middle begins with the heading of its first items, and stays there", true, "", [90, 590]],
  ["below a day that sticks over its hours begins with both, and stays there", true, "sticky", [50, 550]],
  ["at its beginning shows all of it", false, "", [0, 500]],
])("a list that opens %s when something comes above", (_what, hasLoader, position, positions) => {
  const { put, scroll } = startList();
  const list = put("list", "root", 0);
  list.style.overflowY = "auto";
  vi.spyOn(list, "clientHeight", "get").mockReturnValue(400);
  if (hasLoader) put("loader-top", "root", 0);
  put("day", "sunday", 50, position);
  put("time", "18:00", 90, position).style.top = "40px";
  put("item", "premiere", 140);
  scroll.update();
  scroll.open();
  const opened = list.scrollTop;
  const { place } = scroll;
  put("item", "premiere", 640);
  scroll.restore(place);
  scroll.open();
  expect([opened, list.scrollTop]).toEqual(positions);
});

// The heading covers 0 to 50. In the second case "lunch" lands at 20, so the list goes back by 30
// to show it from 50. In the third, "opening" moves up by 100, and so does the list.
test.each([
  ["in view goes, the next one takes its place", 60, true, 300],
  ["half below a heading goes, the next one begins after that", 20, true, 270],
  ["in view stays, and one above it goes, it stays in its place", 60, false, 200],
])("when the first item %s", (_what, top, isGone, position) => {
  const { put, scroll } = startList();
  const list = put("list", "root", 0);
  list.style.overflowY = "auto";
  vi.spyOn(list, "clientHeight", "get").mockReturnValue(400);
  put("day", "friday", 0, "sticky");
  const first = put("item", "opening", top);
  put("item", "lunch", top + 100);
  scroll.update();
  list.scrollTop = 300;
  const { place } = scroll;
  if (isGone) first.remove();
  else put("item", "opening", top - 100);
  put("item", "lunch", top);
  scroll.restore(place);
  expect(list.scrollTop).toBe(position);
});

test("an item that has come later than those below it stays in its place when one of them goes", () => {
  const { put, scroll } = startList();
  const list = put("list", "root", 0);
  list.style.overflowY = "auto";
  vi.spyOn(list, "clientHeight", "get").mockReturnValue(400);
  // Entered first although it lies below "opening", so the order of entry differs from the order
  // on the page.
  const lunch = put("item", "lunch", 100);
  put("item", "opening", 0);
  scroll.update();
  list.scrollTop = 300;
  const { place } = scroll;
  lunch.remove();
  scroll.restore(place);
  expect(list.scrollTop).toBe(300);
});

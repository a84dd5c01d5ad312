/*
 * Exercises the helpers that work on the page itself: focus, start of the application, classes,
 * images, scrolling to errors, downloads and React elements. Each test writes its own markup into
 * the body and calls the helpers on it, with spies or fake timers for what the emulated page can't
 * do or what would take time. The clean-up after each test restores the spies and the clock and
 * empties the body, so no markup or focus target is carried over.
 */
import {
  getFocusableElements,
  handleFocusArrowKey,
  trapFocus,
} from "korvessa-utilities/common/accessibility";
import { appReady, loadAfterStart } from "korvessa-utilities/common/app-ready";
import { addClasses, findAncestor, getParentNodeOfType, removeClasses } from "korvessa-utilities/common/dom";
import { downloadExternalUrl } from "korvessa-utilities/common/download";
import { onImagesLoaded } from "korvessa-utilities/common/events";
import {
  cloneElementDeeply,
  cloneElementShallowly,
  reduceElements,
} from "korvessa-utilities/common/react/react";
import scrollToError from "korvessa-utilities/common/scroll-to-error";
import type { ReactNode } from "korvessa-vendor/react";
import { flushSync } from "korvessa-vendor/react-dom";
import { createRoot } from "korvessa-vendor/react-dom/client";
import { afterEach, beforeEach, expect, test, vi } from "vitest";

/**
 * Throws on a missing id, so a mistake in the markup shows at once and callers need no null check.
 */
const byId = (id: string): HTMLElement => {
  const element = document.getElementById(id);
  if (!element) throw new Error(`No element ${id}`);
  return element;
};

beforeEach(() => {
  // The emulated page lays nothing out.
  vi.spyOn(HTMLElement.prototype, "offsetParent", "get").mockReturnValue(document.body);
  vi.spyOn(window, "scrollTo").mockReturnValue();
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
  document.body.innerHTML = "";
});

const press = (key: string, shiftKey = false) => ({ key, shiftKey, keyCode: 0, preventDefault: vi.fn() });

test("the focus steps through what can have it, and goes round", () => {
  document.body.innerHTML = `<div id="menu"><a id="a" href="#"></a><button disabled></button>
    <span tabindex="-1"></span><i tabindex="0" role="tabpanel"></i><button id="b"></button><input id="c" type="text"></div>
    <a id="outside" href="#"></a>`;
  const menu = byId("menu");
  // Left out are the disabled button, the span with `tabindex="-1"`, the tab panel despite its
  // `tabindex="0"`, and the link outside the menu.
  expect(getFocusableElements(menu).map(({ id }) => id)).toEqual(["a", "b", "c"]);

  byId("a").focus();
  const focused = (): string | undefined => document.activeElement?.id;
  const steps = [press("Tab"), press("ArrowDown"), press("Tab"), press("Tab", true), press("ArrowLeft")];
  const visited = steps.map((event) => {
    trapFocus({ event, containerRef: { current: menu } });
    expect(event.preventDefault).toHaveBeenCalled();
    return focused();
  });
  // From `a`, Tab and ArrowDown lead to `b` and `c`, the next Tab wraps round to `a`, Shift+Tab
  // wraps back to `c`, and ArrowLeft goes to `b`.
  expect(visited).toEqual(["b", "c", "a", "c", "b"]);

  const onClose = vi.fn();
  trapFocus({ event: press("Escape"), containerElement: menu, onClose });
  expect(onClose).toHaveBeenCalledOnce();
});

test("the arrow keys stay with who has a use for them", () => {
  document.body.innerHTML = `<input id="text" type="text" value="abc"><select id="choice"></select>
    <input id="day" type="date"><button id="a"></button><input id="search" type="search"><button id="b"></button>`;
  const after = (id: string): unknown[] => {
    // Drops the focus left by the case before; for the empty id nothing is focused, and the body's
    // empty id is reported.
    (document.activeElement as HTMLElement | null)?.blur();
    if (id) byId(id).focus();
    const event = press("ArrowRight");
    handleFocusArrowKey(event);
    return [document.activeElement?.id, event.preventDefault.mock.calls.length];
  };
  // A count of 0 means that the browser keeps the key's own effect, such as moving the caret in a
  // text; 1 means that the key was used to move the focus.
  expect(["text", "choice", "day", "", "a", "search"].map(after)).toEqual([
    ["text", 0],
    ["choice", 0],
    ["day", 0],
    ["", 0],
    ["b", 1],
    // It is none of those to which the keys lead, and they go on from where it stands.
    ["b", 1],
  ]);
});

test("the running application takes the place of the start page, and then the rest is loaded", async () => {
  vi.useFakeTimers();
  document.body.innerHTML =
    '<div id="static-app"></div><div id="app" style="display:none"></div><i id="delay-ms">5000</i>';
  const load = vi.fn(() => Promise.resolve());
  loadAfterStart(load);
  appReady({ isError: true });
  const shown = (): string[] => [byId("static-app").style.display, byId("app").style.display];
  await vi.advanceTimersByTimeAsync(999);
  // With an error reported the swap comes after 999 ms and by 1299 ms, well before the 5000 that
  // the page holds in `delay-ms`.
  expect(shown()).toEqual(["", "none"]);
  await vi.advanceTimersByTimeAsync(300);
  expect(shown()).toEqual(["none", "block"]);
  // The rest must not load together with the swap; it follows within the next second.
  expect(load).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(1000);
  expect(load).toHaveBeenCalledOnce();
});

test("classes are added and found", () => {
  document.body.innerHTML = '<table class="x"><tbody><tr><td id="cell" class="x"></td></tr></tbody></table>';
  const cell = byId("cell");
  addClasses(cell, "a b");
  addClasses(cell, ["c d"]);
  removeClasses(cell, "a");
  // An object without any class list must be passed over without an error.
  addClasses({}, "a");
  expect(cell.className).toBe("x b c d");
  // The cell has the class `x` too, yet the table is found: the search starts above the element
  // given.
  expect(findAncestor(cell, "x")?.tagName).toBe("TABLE");
  // The cell is empty and has no first child, so the cell itself is the starting point here.
  expect(getParentNodeOfType(cell.firstChild ?? cell, "TR")?.tagName).toBe("TR");
});

test("calls back when the last image is there", () => {
  document.body.innerHTML = '<img id="one" src="/1"><img id="two" src="/2">';
  // Makes both images count as still loading, so the callback has to wait for their events.
  const complete = vi.spyOn(HTMLImageElement.prototype, "complete", "get").mockReturnValue(false);
  const callback = vi.fn();
  onImagesLoaded(callback, undefined, { context: 1 });
  byId("one").dispatchEvent(new Event("load"));
  expect(callback).not.toHaveBeenCalled();
  byId("two").dispatchEvent(new Event("load"));
  // Without a root the body is passed, followed by the `context` value.
  expect(callback).toHaveBeenCalledExactlyOnceWith(document.body, 1);

  complete.mockReturnValue(true);
  onImagesLoaded(callback);
  onImagesLoaded(callback, undefined, { runOnlyIfNoLoaded: true });
  // One call came from the first part, so the two calls with finished images add just one between
  // them.
  expect(callback).toHaveBeenCalledTimes(2);
});

test("scrolls to the highest field with an error", () => {
  document.body.innerHTML = '<input name="b"><input name="speakers[0].name"><input name="c">';
  // The positions run against the order in the document, so the highest field can't be found by
  // taking the first one.
  const tops: Record<string, number> = { b: 2000, "speakers[0].name": 1500, c: 100 };
  vi.spyOn(HTMLElement.prototype, "offsetTop", "get").mockImplementation(function (this: HTMLElement) {
    return tops[this.getAttribute("name") ?? ""] ?? 0;
  });
  vi.spyOn(HTMLElement.prototype, "getBoundingClientRect").mockImplementation(function (this: HTMLElement) {
    return new DOMRect(0, tops[this.getAttribute("name") ?? ""], 10, 10);
  });
  const scrollBy = vi.spyOn(window, "scrollBy").mockReturnValue();
  scrollToError({});
  scrollToError({ c: "required" });
  // Neither an empty set of errors nor a field at 100 causes any scrolling.
  expect(scrollBy).not.toHaveBeenCalled();
  scrollToError({ b: "required", speakers: [{ name: "required" }] });
  // The nested error is matched to the input named `speakers[0].name`. At 1500 it lies above `b`
  // at 2000, and the scroll ends 100 short of it: 1500 - 100 = 1400.
  expect(scrollBy).toHaveBeenCalledExactlyOnceWith(0, 1400);
});

test("a failed download opens the address, but never one that holds a script", async () => {
  const open = vi.spyOn(window, "open").mockReturnValue(window);
  // Answers any request with 404, so neither address can be downloaded.
  vi.stubGlobal("fetch", () => Promise.resolve(new Response("gone", { status: 404 })));
  const callbacks = { onReady: vi.fn(), onFail: vi.fn() };
  await downloadExternalUrl("https://example.com/a", "a.pdf", callbacks);
  await downloadExternalUrl("javascript:alert(1)", "a.pdf", callbacks);
  vi.unstubAllGlobals();
  expect(open).toHaveBeenCalledExactlyOnceWith("https://example.com/a", "_blank");
  // Both calls report failure, including the one whose address was not opened.
  expect([callbacks.onReady.mock.calls.length, callbacks.onFail.mock.calls.length]).toEqual([0, 2]);
});

test("elements are joined, and given further properties", () => {
  const Name = ({ text, mark = "" }: { text: string; mark?: string }) => <b>{text + mark}</b>;
  const names = [<Name key="1" text="a" />, <Name key="2" text="b" mark="?" />, <i key="3">c</i>];
  const root = createRoot(document.body.appendChild(document.createElement("div")));
  const render = (node: ReactNode): string => {
    // Renders synchronously; otherwise the text read in the next line could still be the old one.
    flushSync(() => root.render(node));
    return document.body.textContent ?? "";
  };
  // Starting from `undefined` gives no separator before the first element.
  expect(render(names.reduce<ReactNode>(reduceElements(","), undefined))).toBe("a, b?, c");
  // A property that an element already has wins: `b` keeps its `?`, while `a` gets the `!`. The
  // `i` has no use for `mark`, so its text stays.
  expect(render(cloneElementShallowly(names, { mark: "!" }))).toBe("a!b?c");
  // Only the outer `p` is given the property, so the names inside stay without it.
  expect(render(cloneElementShallowly(<p>{names}</p>, { mark: "!" }))).toBe("ab?c");
  expect(render(cloneElementDeeply(<p>{names}</p>, { title: "t" }))).toBe("ab?c");
  // The `p` and the nested `i` show the title; `Name` ignores a `title`, so its `b` elements have
  // none.
  expect(document.querySelectorAll('p[title="t"], i[title="t"]')).toHaveLength(2);
});

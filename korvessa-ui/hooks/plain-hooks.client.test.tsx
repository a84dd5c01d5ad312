/*
 * Tries out hooks in small components that show the result as text, as a title or through recorded
 * calls. The tests send real DOM events and control whatever the hooks depend on: the clock, local
 * storage, the observer of sizes and the scroll position. After each test the page is emptied and
 * real timers return, so that the next one starts afresh.
 */
import { useInterval } from "korvessa-ui/hooks/use-interval";
import { useLocalStorage } from "korvessa-ui/hooks/use-local-storage";
import { useSearch } from "korvessa-ui/hooks/use-search";
import { useWindowsPlace } from "korvessa-ui/hooks/use-windows-place";
import { toRouterLocation } from "korvessa-ui/router/location";
import { openPage, settle } from "korvessa-ui/testing";
import { createMemoryHistory } from "korvessa-vendor/history";
import { afterAll, afterEach, expect, test, vi } from "vitest";

const { page, draw, close } = openPage();
// Drawing nothing unmounts the component while the fake timers are still in force, so its clean-up
// meets the same clock that started it.
afterEach(() => {
  draw(null);
  vi.useRealTimers();
});

afterAll(close);

const press = (title: string): void => page.querySelector<HTMLElement>(`[title="${title}"]`)?.click();

test("a timer calls the latest callback, pauses, and begins anew with its dependencies", () => {
  vi.useFakeTimers();
  const calls: string[] = [];
  const Clock = ({
    name,
    delay,
    topic = "a",
  }: Readonly<{ name: string; delay: number | null; topic?: string }>) => {
    useInterval(() => calls.push(name), delay, [topic], { leading: true });
    return null;
  };
  // `leading` calls "one" at once. The new callback drawn at 90 ms must not restart the timer: the
  // tick at 100 ms still comes, and calls "two".
  draw(<Clock name="one" delay={100} />);
  vi.advanceTimersByTime(90);
  draw(<Clock name="two" delay={100} />);
  vi.advanceTimersByTime(10);
  expect(calls).toEqual(["one", "two"]);
  vi.advanceTimersByTime(50);
  // The new topic restarts the timer at 150 ms, with a leading call of "three". The next tick
  // would be due 100 ms later, so 99 ms add nothing.
  draw(<Clock name="three" delay={100} topic="b" />);
  vi.advanceTimersByTime(99);
  expect(calls).toEqual(["one", "two", "three"]);
  // A delay of null pauses the timer and leaves out the leading call too.
  draw(<Clock name="four" delay={null} />);
  vi.advanceTimersByTime(1000);
  expect(calls).toHaveLength(3);
});

test("a value outlives the page, and what is stored badly counts as nothing", () => {
  // A lone brace is not valid JSON, so the counter begins at its default of 1. Two clicks make 3,
  // which replaces the broken text and is found by the second counter.
  localStorage.setItem("broken", "{");
  const Counter = ({ name }: Readonly<{ name: string }>) => {
    const [count, setCount] = useLocalStorage(name, 1);
    return (
      <button type="button" title="more" onClick={() => setCount((before) => before + 1)}>
        {count}
      </button>
    );
  };
  draw(<Counter name="broken" />);
  expect(page.textContent).toBe("1");
  press("more");
  press("more");
  draw(null);
  draw(<Counter name="broken" />);
  expect([page.textContent, localStorage.getItem("broken")]).toEqual(["3", "3"]);
});

test("a search begins with Enter, and not for an empty box", () => {
  const Box = () => {
    const { onSearchChange, onSearchKeyDown, searchTerms } = useSearch({ field: "name" });
    return (
      <input
        title={JSON.stringify(searchTerms) ?? ""}
        onChange={onSearchChange}
        onKeyDown={onSearchKeyDown}
      />
    );
  };
  draw(<Box />);
  const box = page.querySelector("input");
  const enter = () => box?.dispatchEvent(new KeyboardEvent("keydown", { key: "Enter", bubbles: true }));
  enter();
  expect(box?.title).toBe("");
  // React watches the `value` property of the element itself. Setting it through the prototype's
  // setter goes past that, so the input event that follows is taken for a real change.
  Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, "value")?.set?.call(box, "Ada");
  settle(() => box?.dispatchEvent(new Event("input", { bubbles: true })));
  settle(enter);
  expect(box?.title).toBe('{"searchBy":[{"value":"Ada","field":"name"}],"skip":0}');
});

test("whoever comes back stays at their place until the page is as high as it was", () => {
  // Collects the observers' callbacks, so that the test can announce a change of size by itself.
  const growth: (() => void)[] = [];
  class Observer {
    constructor(grow: () => void) {
      growth.push(grow);
    }
    observe() {}
    disconnect() {}
  }
  vi.stubGlobal("ResizeObserver", Observer);
  const place = { top: 0, height: 1500 };
  vi.spyOn(window, "scrollTo").mockImplementation((...given: unknown[]) => {
    place.top = Number(given[1]);
  });
  vi.spyOn(window, "scrollY", "get").mockImplementation(() => place.top);
  vi.spyOn(document.documentElement, "scrollHeight", "get").mockImplementation(() => place.height);
  /** As browsers do it that keep in view what is seen: the place moves with what grows above it. */
  const growAbove = (pixels: number): number => {
    place.top += pixels;
    place.height += pixels;
    for (const grow of growth) grow();
    return place.top;
  };
  // The history entry remembers a place of 600 on a page 2000 high, while the page is only 1500
  // high at first.
  history.replaceState({ top: 600, height: 2000 }, "");
  const location = toRouterLocation(createMemoryHistory());
  const Page = () => {
    useWindowsPlace(location);
    return null;
  };
  draw(<Page />);
  // The height goes from 1500 to 1700, 2000 and 2100. Up to 2000 each shift is undone and the
  // place returns to 600; after that the last 100 are left alone, which gives 700.
  expect([place.top, growAbove(200), growAbove(300), growAbove(100)]).toEqual([600, 600, 600, 700]);
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

import { Image } from "korvessa-ui/components/image/image";
import { Delayed } from "korvessa-ui/components/shared/delayed";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { loadingHandler } from "korvessa-ui/components/shared/loading-handler";
import { throttleComponentRender } from "korvessa-ui/components/shared/throttle-component-render";
import { openPage, settle } from "korvessa-ui/testing";
import { FILESTACK_BASE_URL } from "korvessa-utilities/constants/files";
import { Suspense } from "korvessa-vendor/react";
import type { ComponentProps } from "korvessa-vendor/react";
import { afterEach, beforeEach, expect, test, vi } from "vitest";

// In development the browser writes debug lines.
vi.hoisted(() => void (globalThis.korvessaSettings = { public: { environment: "development" } }));

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const pass = (milliseconds: number): void => settle(() => vi.advanceTimersByTime(milliseconds));

test.each<[string, ComponentProps<typeof Delayed>, number, string]>([
  ["nothing said", {}, 5000, ".loading"],
  ["no patience", { delayMs: 1 }, 1, ".loading"],
  [
    "the whole page",
    { loaderConfig: { centralized: true, message: "Preparing" } },
    5000,
    ".app-loading__wrap p",
  ],
])("with %s waiting shows only when it lasts", (_, props, delay, selector) => {
  const { page, draw, close } = openPage();
  draw(<Delayed {...props} />);
  // One millisecond before the delay is up the page must still be empty: after 4999 of 5000, or
  // after 0 of 1 in the row without patience.
  pass(delay - 1);
  expect(page.innerHTML).toBe("");
  pass(1);
  expect(page.querySelector(selector)).not.toBeNull();
  close();
});

test("a container says in the log what it waits for", () => {
  const log = vi.spyOn(console, "debug").mockReturnValue();
  const Loader = loadingHandler({ composerName: "people", loaderConfig: { displayLoading: false } });
  const { page, draw, close } = openPage();
  draw(<Loader />);
  pass(5000);
  // The loader is hidden but the log line is still written. All arguments of all calls are joined,
  // so it does not matter which of them holds the text.
  expect(log.mock.calls.flat().join()).toContain("Loading:loadingHandler:people * not displaying");
  expect(page.innerHTML).toBe("");
  close();
  log.mockRestore();
});

test("a part that cannot be loaded is asked for again, and the page goes on meanwhile", async () => {
  const log = vi.spyOn(console, "error").mockReturnValue();
  const load = vi.fn(() => Promise.resolve({ default: () => "here" }));
  // Only the first call fails; later ones fall back to the function above and bring the part.
  load.mockRejectedValueOnce(new TypeError("No connection"));
  const Part = lazyPart(load);
  const { page, draw, close } = openPage();
  draw(
    <Suspense fallback="waiting">
      <Part />
    </Suspense>,
  );
  await vi.advanceTimersByTimeAsync(900);
  expect([page.textContent, load.mock.calls.length]).toEqual(["waiting", 1]);
  await vi.advanceTimersByTimeAsync(1000);
  // Real time is needed from here on, because `waitFor` asks repeatedly until the part is drawn.
  vi.useRealTimers();
  await vi.waitFor(() => expect([page.textContent, load.mock.calls.length]).toEqual(["here", 2]));
  close();
  log.mockRestore();
});

test("fast changes are drawn once in a while, urgent ones at once and in order", () => {
  const drawn: string[] = [];
  type Props = Readonly<{ text: string; isUrgent?: boolean }>;
  const View = throttleComponentRender<Props>(100, { shouldThrottle: ({ isUrgent }) => !isUrgent })(({
    text,
  }: Props) => {
    drawn.push(text);
    return text;
  });
  const { page, draw, close } = openPage();
  for (const text of ["a", "b", "c", "d"]) draw(<View text={text} />);
  // The first text is drawn at once. Of those that follow within the 100 milliseconds only the
  // last, "d", is drawn; "b" and "c" are dropped.
  expect(drawn).toEqual(["a"]);
  pass(100);
  expect(drawn).toEqual(["a", "d"]);
  draw(<View text="e" />);
  draw(<View text="waiting" />);
  // The urgent text overtakes "waiting", which must not turn up later over the newer one: 200
  // milliseconds on, the page still says "f".
  draw(<View text="f" isUrgent />);
  expect(page.textContent).toBe("f");
  pass(200);
  expect(page.textContent).toBe("f");
  draw(<View text="g" />);
  draw(<View text="h" />);
  // "h" is still held back when the page closes, so it must never be drawn.
  close();
  pass(200);
  expect(drawn).toEqual(["a", "d", "e", "f", "g"]);
});

test("a picture comes in the form that phones keep, and another one takes its place when it is broken", () => {
  const { page, draw, close } = openPage();
  const upload = (name: string) => `https://${FILESTACK_BASE_URL}/${name}`;
  const kept = (name: string) => `https://${FILESTACK_BASE_URL}/cache=expiry:31556926/${name}`;
  const show = (name: string) => draw(<Image src={upload(name)} srcOnError={upload("other")} alt="Ada" />);
  const fail = () => settle(() => page.querySelector("img")?.dispatchEvent(new Event("error")));
  const shown = () => page.querySelector("img")?.getAttribute("src");
  show("one");
  expect(shown()).toBe(kept("one"));
  fail();
  // A new address does not bring the picture back once one has failed: the replacement stays.
  show("two");
  expect(shown()).toBe(kept("other"));
  // When the replacement fails as well, its address is kept.
  fail();
  expect(shown()).toBe(kept("other"));
  close();
});

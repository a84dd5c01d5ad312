/*
 * Checks that `followWindow` ignores changes while the page is printed, using a fake `matchMedia`
 * whose answers follow `shown`.
 */
import { followWindow } from "korvessa-ui/reducers/browser";
import { afterEach, expect, test, vi } from "vitest";

afterEach(() => vi.unstubAllGlobals());

test("a page keeps its layout while it is printed, and follows its window again afterwards", () => {
  let shown = { width: 1300, media: "screen" };
  const followers: (() => void)[] = [];
  vi.stubGlobal("matchMedia", (query: string) => ({
    matches: query === shown.media || shown.width <= Number(/max-width: (\d+)/.exec(query)?.[1] ?? 0),
    addEventListener: (_: string, changed: () => void) => followers.push(changed),
  }));
  let layout = "infinity";
  followWindow(({ payload }) => (layout = payload.mediaType));
  const layoutOn = (width: number, media: string): string => {
    shown = { width, media };
    for (const changed of followers) changed();
    return layout;
  };
  expect([layoutOn(718, "print"), layoutOn(718, "screen")]).toEqual(["infinity", "small"]);
});

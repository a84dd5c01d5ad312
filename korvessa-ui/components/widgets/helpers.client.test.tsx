/*
 * Checks in a browser where the back button leads and when a page is fixed to the height of the
 * screen. The first test uses the real history and store, with only the step back replaced.
 */
import { routes } from "imports/routes/routes";
import store from "imports/ui/store";
import { SiteWrapper } from "korvessa-ui/components/shared/site-wrapper";
import { buildBackHandler } from "korvessa-ui/components/widgets/helpers";
import AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { browserHistory } from "korvessa-ui/router/history";
import { openPage } from "korvessa-ui/testing";
import { afterEach, expect, test, vi } from "vitest";

// Hoisted above the imports, so that modules which read the settings while loading find them.
vi.hoisted(() => (globalThis.korvessaSettings = { public: { isApp: true } }));
afterEach(() => vi.restoreAllMocks());

// The last two rows differ only in isPageFromNavigationRoot: with two pages behind, a root page
// goes up to its parent, another goes back. In the first two rows enableGoBack stands in the
// address.
test.each([
  ["/people/ada#/?messageId=1&enableGoBack", {}, 2, "/people/ada"],
  ["/people#/?skip=20&enableGoBack", { isPageFromNavigationRoot: true }, 0, "back"],
  ["/people/ada", {}, 0, "/people"],
  ["/meetings/virtual/film", {}, 0, "/meetings"],
  ["/people/ada/talks", {}, 0, "/people/ada"],
  ["/people/ada", { isPageFromNavigationRoot: true }, 2, "/people"],
  ["/people/ada", {}, 2, "back"],
])("from %s with %o after %i pages the back button leads to %s", (address, options, pages, expected) => {
  browserHistory.push(address);
  const appRouter = new AppRouter({ store, routes });
  // Comes after the push, so that the number of pages belongs to the address under test.
  history.replaceState({ ...history.state, idx: pages }, "");
  // The stub keeps the browser where it is, so a step back shows only as a recorded call.
  const back = vi.spyOn(browserHistory, "back").mockReturnValue();
  const preventDefault = vi.fn();
  buildBackHandler({ appRouter, routing: store.getState().routing, ...options })({ preventDefault });
  expect(preventDefault).toHaveBeenCalledOnce();
  expect(back.mock.calls.length > 0 ? "back" : location.pathname + location.hash).toBe(expected);
  // Detached so that this router does not live on into the next row.
  appRouter.detach();
});

test("only the pages that ask for it are as high as the phone's screen", () => {
  const { page, draw, close } = openPage();
  const isFixed = () => document.documentElement.classList.contains("app-height-fix");
  // The plain page comes between two fixed ones, which shows that the class is both taken away and
  // set again.
  const seen = ["wide m-height-fix", "wide", "m-height-fix"].map((customSectionClassName) => {
    draw(<SiteWrapper page={{ customSectionClassName }}>Hello</SiteWrapper>);
    return isFixed();
  });
  expect([page.textContent, ...seen]).toEqual(["Hello", true, false, true]);
  close();
  // Closing has to remove the class from the document, which outlives the page.
  expect(isFixed()).toBe(false);
});

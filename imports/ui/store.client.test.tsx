/*
 * Runs the page's real store, its history and the router against one window, and checks that
 * address, stored location and drawn page move together. `go` dispatches a push to the store,
 * `openPage` gives a place to draw in, and the tests read back what came of it. Store and window
 * history outlive a test: it starts at / but with the sign-in, flashes and visits that earlier
 * ones left. So the order counts: the first test needs a store nobody has signed in to, and the
 * last takes up the router left in globalThis.appRouter.
 */
import store, { history } from "imports/ui/store";
import { EnhancedRouter } from "korvessa-ui/components/shared/enhanced-router";
import { LoadingBar } from "korvessa-ui/components/shared/loading-bar";
import AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { useAppRouter } from "korvessa-ui/hooks/use-app-router";
import { push, replace } from "korvessa-ui/router/actions";
import { pagesBehind } from "korvessa-ui/router/history";
import type { PageProps, Route } from "korvessa-ui/router/routes";
import { openPage, settle } from "korvessa-ui/testing";
import { updateHash } from "korvessa-utilities/common/url/query-string-helper";
import { getScopeFromReduxStoreOrNull } from "korvessa-utilities/lib/scope/client-scope";
import { lazy } from "korvessa-vendor/react";
import { beforeEach, expect, test, vi } from "vitest";

// Hoisted above the imports, so a module that takes hold of scrollTo while it loads already finds
// the mock.
vi.hoisted(() => vi.stubGlobal("scrollTo", vi.fn()));

const go = (path: string): void => settle(() => store.dispatch(push(path)));
const pathname = (): string | undefined => store.getState().routing.locationBeforeTransitions?.pathname;

beforeEach(() => go("/"));

test("the store has its slices in order, and nobody is signed in", () => {
  expect(Object.keys(store.getState())).toEqual(
    "auth browser flashes form reduxSelectSearch loading meta zoom returnTo routing searchFilterSort scrollTarget table loadingBar".split(
      " ",
    ),
  );
  expect(store.getState().auth.toObject()).toEqual({ loggedIn: false });
  expect(globalThis.reduxStore).toBe(store);
});

test("signing in leaves the scope in place, and the scope leaves the person; calls carry it", () => {
  const scope = { accountId: "a1", communityId: "c1", siteId: "s1" };
  const person = { isAdmin: true, isKorvessaAdmin: undefined, loggedIn: true, personId: "p1", userId: "u1" };
  store.dispatch({ type: "AUTH_SET_SCOPE", payload: scope });
  store.dispatch({ type: "AUTH_INIT", payload: { ...person, profileId: "x" } });
  // This scope differs in siteId alone: s2 must replace s1 while personId and the rest of the
  // sign-in stay. The profileId sent with AUTH_INIT is not kept in the state.
  store.dispatch({ type: "AUTH_SET_SCOPE", payload: { ...scope, siteId: "s2" } });
  expect(store.getState().auth.toObject()).toEqual({ ...person, ...scope, siteId: "s2" });
  expect(getScopeFromReduxStoreOrNull()).toEqual({ ...scope, siteId: "s2" });
});

test("what only moves the view inside a page changes the address but not the stored location", () => {
  const stored = () => store.getState().routing.locationBeforeTransitions;
  const follow = (path: string): boolean => {
    const before = stored();
    go(path);
    // The hash in the store has to read as the window's new one even where the location object
    // stays the same, which the next line tells by identity.
    expect([window.location.pathname + window.location.hash, stored()?.hash]).toEqual([
      path,
      window.location.hash,
    ]);
    return stored() === before;
  };
  // From m1 to m2 only messageId differs, which keeps the object; so does zoom=3 coming in
  // together with m4. A new tab, another path, or dropping the hash altogether, as in the last
  // step, gives a new one.
  expect(
    [
      "/inbox#/?messageId=m1",
      "/inbox#/?messageId=m2",
      "/inbox#/?messageId=m2&tab=x",
      "/meetings/1#/?messageId=m3",
      "/meetings/1#/?zoom=3&messageId=m4",
      "/meetings/1",
    ].map(follow),
  ).toEqual([false, true, false, false, true, false]);
});

const Page = ({ systemPageType, routeParams, children }: PageProps) => (
  <section>
    {systemPageType} {routeParams["personId"]} {children}
  </section>
);
/**
 * The middle route has no path, so it wraps its children without adding to the address: /people/p1
 * draws one Page inside another, while / draws the index route without either.
 */
const routes: readonly Route[] = [
  {
    path: "/",
    routes: [
      { isIndex: true, component: () => <i>home</i> },
      {
        component: Page,
        routes: [{ path: "people/:personId", component: Page, systemPageType: "ATTENDEE_DETAILS" }],
      },
    ],
  },
];

test("pages follow the address, the browser's back button included, and the window goes to the top", async () => {
  const { page, draw, close } = openPage(store);
  draw(<EnhancedRouter history={history} routes={routes} />);
  expect(page.innerHTML).toBe("<i>home</i>");
  go("/people/p1");
  await vi.waitFor(() => expect(page.textContent).toContain("ATTENDEE_DETAILS p1"));
  expect(page.querySelectorAll("section section")).toHaveLength(1);
  expect(window.scrollTo).toHaveBeenLastCalledWith(0, 0);
  // The browser goes back asynchronously, so the page is awaited and not read at once.
  window.history.back();
  await vi.waitFor(() => expect(page.textContent).toBe("home"));
  close();
});

test("what stands behind # is no reason to draw the page again, nor to leave one's place in it", async () => {
  let drawings = 0;
  const People = () => `drawn ${++drawings} times`;
  const { page, draw, close } = openPage(store);
  go("/people");
  const behind = pagesBehind();
  draw(<EnhancedRouter history={history} routes={[{ path: "/people", component: People }]} />);
  vi.mocked(window.scrollTo).mockClear();
  settle(() => updateHash({ tab: "files" }));
  go("/people#/?tab=about");
  settle(() => updateHash({ tab: [] }));
  // Of the three changes only the push adds a page behind; updateHash rewrites the present entry.
  // An empty list takes tab out and leaves #/?.
  expect([store.getState().routing.locationBeforeTransitions?.hash, pagesBehind()]).toEqual([
    "#/?",
    behind + 1,
  ]);
  // Pushing the bare path draws and scrolls again. The text then says 2, for the first drawing and
  // this one, so the three hash changes before it have caused neither.
  go("/people");
  await vi.waitFor(() => expect(window.scrollTo).toHaveBeenCalled());
  expect([page.textContent, vi.mocked(window.scrollTo).mock.calls.length]).toEqual(["drawn 2 times", 1]);
  close();
});

test("a page shows that the next one is on its way, until its code is there", async () => {
  let arrive = (_code: { default: () => string }): void => {};
  const code = new Promise<{ default: () => string }>((resolve) => (arrive = resolve));
  const People = lazy(() => code);
  const isWaiting = () => page.querySelector("[role=progressbar]") !== null;
  const { page, draw, close } = openPage(store);
  const next = { path: "/people", component: People };
  const routes = [{ path: "/", component: () => <LoadingBar /> }, next];
  draw(<EnhancedRouter history={history} routes={routes} />);
  settle(() => updateHash({ tab: "files" }));
  expect(isWaiting()).toBe(false);
  // Drawn at once, it would wait here for the code.
  store.dispatch(push("/people"));
  // The bar belongs to the route /, so its appearing also shows that the old page stays while the
  // next one loads.
  await vi.waitFor(() => expect(isWaiting()).toBe(true));
  arrive({ default: () => "people" });
  await vi.waitFor(() => expect([page.textContent, isWaiting()]).toEqual(["people", false]));
  close();
});

test("an address never leads to another host", () => {
  // As a URL reference, two leading slashes would name a host. The expected address keeps that
  // name as the first part of the path instead.
  go("//example.com/people");
  expect(window.location.href).toBe(`${window.location.origin}/example.com/people`);
});

type WithRouter = Readonly<{ appRouter: AppRouter }>;

test("all components of a page share one router, which knows where the user has been", () => {
  const seen: unknown[] = [];
  const Root = withAppRouter({ routes, store, options: { excludeFromQueryParams: ["authToken"] } })(({
    appRouter,
  }: WithRouter) => {
    seen.push(appRouter);
    return <Inner />;
  });
  const Inner = withAppRouter()(({ appRouter }: WithRouter) => {
    seen.push(appRouter, useAppRouter());
    return null;
  });
  expect(() => AppRouter.create({ routes })).toThrow("AppRouter: Store required");

  const { draw, close } = openPage(store);
  draw(<Root />);
  const router = globalThis.appRouter;
  if (!router) throw new Error("There is no router");
  // One entry comes from Root and two from Inner: the property and the hook give the same object,
  // and both components were drawn once.
  expect(seen).toEqual([router, router, router]);

  go("/people/p1?authToken=secret&run#/?tab=x&list[0]=1");
  // Taken off the router and called bare, so these methods must work without `this`.
  const { getQueryParams, hasQueryParam, getPathParams, getPathParts } = router;
  // Search and hash are read as one set: run stands before the # without a value and becomes null,
  // while tab and list come from behind it.
  expect(getQueryParams()).toEqual({ run: null, tab: "x", list: ["1"] });
  expect([hasQueryParam("run"), hasQueryParam("authToken")]).toEqual([true, false]);
  expect([getPathParams(), getPathParts()]).toEqual([{ personId: "p1" }, ["people", "p1"]]);
  expect(JSON.stringify(router.history.routes)).not.toContain("secret");

  expect(router.url((at) => at.move("edit").value)).toBe("/people/p1/edit#/?list[0]=1&tab=x");
  expect(
    router.url((at) => at.moveUp().move({ personId: "a b" }).updateQuery({ list: undefined }).value),
  ).toBe("/people/a%20b#/?tab=x");
  expect(router.url((at) => at.reset("meetings/private", { keepQuery: false }).value)).toBe(
    "/meetings/private",
  );
  go("/people/p2");
  // A plain path finds the visit to p1 with its hash, the pattern finds the later one to p2, whose
  // hash is empty, and a path never visited gives nothing.
  const lastVisits = ["people/p1", "/people/:personId", "/meetings"].map((path) =>
    router.url((at) => at.getLastMatchedEntry(path)?.hash ?? "never"),
  );
  expect(lastVisits).toEqual(["#/?list[0]=1&tab=x", "", "never"]);

  settle(() => store.dispatch(replace("/people/p3")));
  settle(() => router.push("/people"));
  expect(pathname()).toBe("/people");
  close();
});

test("a path that cannot be built takes the user home and tells them why", () => {
  const router = globalThis.appRouter;
  // Leaves / first, since ending there would otherwise prove nothing.
  go("/people/p1");
  vi.spyOn(console, "error").mockReturnValue();
  const before = store.getState().flashes.get("flashes").size;
  // An undefined meetingId cannot fill its place in a path. The push must not throw here, but go
  // to / and add one flash.
  settle(() => router?.push((at) => at.move({ meetingId: undefined }).value));
  expect(pathname()).toBe("/");
  expect(store.getState().flashes.get("flashes").size).toBe(before + 1);
  vi.restoreAllMocks();
});

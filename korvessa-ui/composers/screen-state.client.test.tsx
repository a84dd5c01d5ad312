/*
 * Checks state that components share through the store: loading flags, scroll flags, the path back
 * from a detour, and the page's meta data. The tests mount small parts that record their
 * properties or do nothing but render, then dispatch actions and compare the store, the address or
 * the recorded values. They use one store, so those that draw a page close it again.
 */
import store from "imports/ui/store";
import { setPageMeta } from "korvessa-ui/actions/meta";
import { returnTo } from "korvessa-ui/composers/return-to-aware/actions";
import { presentAddress } from "korvessa-ui/composers/return-to-aware/present-address";
import { returnToAware } from "korvessa-ui/composers/return-to-aware/return-to-aware";
import { scrollStart } from "korvessa-ui/composers/scroll-target/actions";
import scrollTarget from "korvessa-ui/composers/scroll-target/scroll-target";
import AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { withLoading } from "korvessa-ui/composers/with-loading/with-loading";
import { push } from "korvessa-ui/router/actions";
import { openPage, settle } from "korvessa-ui/testing";
import { expect, test, vi } from "vitest";

type Loading = Readonly<{
  setLoading: (loading: boolean) => void;
  loadingState: Readonly<{ globalLoading: boolean; loading: boolean }>;
}>;

test("the screen is loading while a part is that counts for all of it", () => {
  const seen = new Map<string, Loading>();
  // Draws nothing and only records the latest loading properties under its name, so that the test
  // can call `setLoading` from outside.
  const part = (name: string, options: Parameters<typeof withLoading>[0]) =>
    withLoading(options)((loading: Loading) => {
      seen.set(name, loading);
      return null;
    });
  const Menu = part("menu", { name: "menu", affectsGlobal: true });
  // The name may be a function as well as a text.
  const Page = part("page", { name: () => "page", affectsGlobal: true });
  const List = part("list", {});
  const Other = part("other", {});
  const Nameless = part("nameless", { affectsGlobal: true });
  const { draw, close } = openPage(store);
  // Answers in the order page, list, other. A part that has not rendered counts as not loading.
  const isLoading = (): boolean[] =>
    ["page", "list", "other"].map((name) => seen.get(name)?.loadingState.loading ?? false);
  const isScreenLoading = (): boolean => store.getState().loading.get("globalLoading");

  draw([<Menu key="1" />, <Page key="2" />, <List key="3" />, <Other key="4" />, <Nameless key="5" />]);
  settle(() => seen.get("list")?.setLoading(true));
  // The list has no name and does not affect the screen, so it alone is loading. The other
  // nameless part stays false, which shows that they do not share a flag.
  expect([isLoading(), isScreenLoading()]).toEqual([[false, true, false], false]);
  settle(() => seen.get("page")?.setLoading(true));
  expect([isLoading(), isScreenLoading()]).toEqual([[true, true, false], true]);
  // The page goes away while it is still loading and must take its flag with it, or the screen
  // would load for good.
  draw([<Menu key="1" />]);
  expect(isScreenLoading()).toBe(false);
  // The handler recorded before the part left is enough here. What counts for the whole screen
  // needs a name.
  expect(() => seen.get("nameless")?.setLoading(true)).toThrow("A name must be passed");
  close();
});

test("a target scrolls once when it is asked to, and then lowers its flag", () => {
  const scrolled = vi.fn();
  class Observer {
    constructor(readonly tell: (entries: { target: { scrollIntoView: () => void } }[]) => void) {}
    /**
     * Reports the element as soon as it is observed, since nothing here depends on real layout.
     */
    observe = () => this.tell([{ target: { scrollIntoView: scrolled } }]);
    unobserve = () => {};
  }
  vi.stubGlobal("IntersectionObserver", Observer);
  const Widget = scrollTarget({ getName: ({ id }: Readonly<{ id: string }>) => `widget-${id}` })(
    ({ id }: Readonly<{ id: string }>) => <p>{id}</p>,
  );
  const { draw, close } = openPage(store);
  const flags = () => store.getState().scrollTarget.toJS();
  draw([<Widget key="1" id="1" />, <Widget key="2" id="2" />]);
  // No target has this name, so the request is dropped and leaves no flag behind, as the
  // comparison below shows.
  settle(() => store.dispatch(scrollStart({ name: "widget-3" })));
  settle(() => store.dispatch(scrollStart({ name: "widget-2" })));
  settle();
  expect(scrolled).toHaveBeenCalledOnce();
  // Both flags are down again: the second widget lowered its own after the update that raised it.
  expect(flags()).toEqual({ "widget-1": { scrolling: false }, "widget-2": { scrolling: false } });
  close();
  // Unmounting removes the entries, not just the flags.
  expect(flags()).toEqual({});
  vi.unstubAllGlobals();
});

test("a detour leads back to the stored path once, then to the root as it was last seen", () => {
  // The router works on the same store to which the test dispatches its addresses.
  globalThis.appRouter = AppRouter.create({ store });
  const lead = new Map<string, () => void>();
  const form = (name: string, options: Parameters<typeof returnToAware>[0]) =>
    returnToAware(options)(({ onReturnTo }: Readonly<{ onReturnTo: () => void }>) => {
      lead.set(name, onReturnTo);
      return null;
    });
  const Form = form("form", { rootPath: "/people", keepQueryHistory: true });
  const Rootless = form("rootless", {});
  const { draw, close } = openPage(store);
  // Starts each time from the same edit page, so getting that address back means that the handler
  // went nowhere.
  const addressAfter = (name: string): string => {
    settle(() => store.dispatch(push("/people/p1/edit")));
    settle(lead.get(name));
    return window.location.pathname + window.location.hash;
  };
  // This visit has to come first. It is the state in which the form later finds its root.
  settle(() => store.dispatch(push("/people#/?skip=60")));
  draw([<Form key="1" />, <Rootless key="2" />]);
  settle(() => store.dispatch(returnTo("/meetings/m1")));
  // The first call uses up the stored path, the second has neither path nor root and stays, and
  // the third goes to the root with skip 60.
  expect([addressAfter("rootless"), addressAfter("rootless"), addressAfter("form")]).toEqual([
    "/meetings/m1",
    "/people/p1/edit",
    "/people#/?skip=60",
  ]);
  close();
});

// Sign-in and logout parameters are dropped, while `run` stays even without a value. When no
// parameter is left, the question mark goes too.
test.each([
  ["/people?tab=2#/?skip=60", "/people?tab=2#/?skip=60"],
  ["/system-check?authToken=t1&run&jwt=t2", "/system-check?run"],
  ["/?logout=true", "/"],
])("who is at %s comes back to %s", (address, expected) => {
  settle(() => store.dispatch(push(address)));
  expect(presentAddress()).toBe(expected);
});

test("the head of the document keeps what a page leaves open", () => {
  // The second page has an empty title, so its id is taken over and the earlier title remains.
  store.dispatch(setPageMeta({ id: "p1", title: "People" }));
  store.dispatch(setPageMeta({ id: "p2", title: "" }));
  expect(store.getState().meta.get("page")).toEqual({ id: "p2", title: "People" });
});

/*
 * Draws widgets through `Show` in an emulated page and checks the text, elements and classes that
 * come out. Records are written straight into the client's collections, so no server takes part.
 * `put`, `widget` and `text` make records, `change` alters a configuration, `show` draws a widget,
 * and `sees` waits for the page's whole text. The page is emptied after each test, but the records
 * stay, so ids must not clash between tests and some tests build on records of earlier ones.
 */
import { openCache } from "imports/startup/client/open-cache";
import { setScope } from "imports/ui/actions/auth";
import store from "imports/ui/store";
import "korvessa-collections/collections/first";
import "korvessa-collections/collections/widget-configs/widget-configs";
import { defaultConnection } from "korvessa-platform/client/default";
import type { Fields } from "korvessa-platform/ejson";
import { getCollection } from "korvessa-platform/collection/registry";
import { ReactiveVariable } from "korvessa-platform/reactivity/variable";
import { showLoading } from "korvessa-ui/actions/loading-bar";
import { isKnownWidget, provideContainers } from "korvessa-ui/containers/widgets/containers";
import type { WidgetPlace } from "korvessa-ui/containers/widgets/containers";
import "korvessa-ui/containers/widgets/frames";
import { Show } from "korvessa-ui/containers/widgets/show";
import { CustomIntlProvider } from "korvessa-ui/i18n/custom-intl-provider";
import { openPage, settle } from "korvessa-ui/testing";
import { COLLECTIONS_NAMES as C } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS, SOURCE_ROLES } from "korvessa-utilities/constants/permissions";
import { valuesOf } from "korvessa-utilities/constants/table";
import WIDGETS from "korvessa-utilities/constants/widgets";
import { afterEach, beforeEach, expect, test, vi } from "vitest";

// The emulated page lays nothing out: there are no sizes to observe, and no rules that depend on them.
vi.stubGlobal("CSSRuleList", class {});
vi.stubGlobal(
  "ResizeObserver",
  class {
    observe = () => {};
    unobserve = () => {};
    disconnect = () => {};
  },
);
openCache();
const communityId = "community";
/**
 * The given fields come last and may override the defaults, among them the date of 1 ms that tests
 * raise to make a record count as changed.
 */
const put = (collection: string, _id: string, fields: Fields = {}) =>
  getCollection(collection).table.insert({ _id, communityId, updatedAt: new Date(1), ...fields });
/**
 * Leaves `updatedAt` alone unless `$set` names it.
 */
const change = (_id: string, $set: Fields) =>
  settle(() => getCollection(C.WIDGET_CONFIGS).table.update({ _id }, { $set }));
const widget = (_id: string, widgetType: string, fields: Fields = {}) =>
  put(C.WIDGET_CONFIGS, _id, { widgetType, ...fields });
/**
 * The id is also the text shown. Many ids end in a blank so that neighbours stay apart in the
 * page's text: "first " and "last " give "first last ".
 */
const text = (_id: string, fields: Fields = {}) => widget(_id, "Text", { value: `<p>${_id}</p>`, ...fields });

// The community names the global style setting "all", which the next line creates.
put(C.COMMUNITIES, communityId, { theme: "GREENCON", globalStyleSettingId: "all" });
put(C.STYLE_SETTINGS, "all", { type: "Global", styles: {}, theme: {} });
store.dispatch(setScope({ communityId }));

const { page, draw } = openPage(store);
const show = (widgetConfigId: string, place: Omit<WidgetPlace, "widgetConfigId"> = {}) =>
  draw(
    <CustomIntlProvider>
      <Show widgetConfigId={widgetConfigId} {...place} />
    </CustomIntlProvider>,
  );
/** The code of a widget comes with the first of its type. */
const sees = (expected: string) => vi.waitFor(() => expect(page.textContent).toBe(expected));

// Keeps the expected warnings and errors out of the output, while a test can still look up the
// calls.
beforeEach(() => {
  vi.spyOn(console, "warn").mockReturnValue();
  vi.spyOn(console, "error").mockReturnValue();
});
afterEach(() => {
  // Unmounts before the mocks are restored, so that what is logged on leaving is still caught.
  draw(null);
  vi.restoreAllMocks();
});

test("every type of widgets has its container", () => {
  // These two types are the ones that `isKnownWidget` is expected not to know. A new type without
  // a container makes the lists differ, and so does a container for one of these.
  const kindsOfPhotos: readonly string[] = [WIDGETS.PHOTO_FLAT, WIDGETS.PHOTO_CAROUSEL];
  const unknown = valuesOf<string>(WIDGETS).filter((type) => !isKnownWidget(type));
  expect(unknown.toSorted()).toEqual(kindsOfPhotos.toSorted());
});

test("a widget whose code could not be fetched is tried again when the connection is back", async () => {
  const connected = new ReactiveVariable(false);
  // The status reads a reactive variable, so setting it reruns whatever follows the connection.
  vi.spyOn(defaultConnection(), "status").mockImplementation(() => ({
    status: connected.get() ? "connected" : "waiting",
    connected: connected.get(),
    retryCount: 0,
  }));
  const Remote = () => {
    if (!connected.get()) throw new Error("no connection");
    return "here";
  };
  provideContainers({ Remote });
  widget("remote", "Remote");
  show("remote");
  await sees("This part of the page could not be shown. Load the page again to retry.");
  // The record keeps its date here, unlike in the next test: the connection alone has to cause the
  // new attempt.
  settle(() => connected.set(true));
  await sees("here");
});

test("an unknown widget, one that fails and one that is missing leave the others in their order", async () => {
  let isBroken = true;
  const Fragile = () => {
    if (isBroken) throw new Error("broken");
    return "mended ";
  };
  provideContainers({ Fragile });
  text("first ");
  text("last ");
  widget("strange", "NoSuchWidget");
  widget("fragile", "Fragile");
  // "late " has no record yet and shows nothing, and "strange" is drawn as an empty element.
  // Neither may shift or remove the others.
  widget("group", "Group", { childrenIds: ["first ", "strange", "fragile", "late ", "last "] });
  show("group");
  await sees("first This part of the page could not be shown. Load the page again to retry.last ");
  expect(String(vi.mocked(console.warn).mock.calls)).toContain(
    "Warning: Widget strange of type: NoSuchWidget not found. Rendering empty element",
  );
  // Mending the component alone draws nothing anew. The date going from 1 to 2 gives the error
  // catcher another version, and with it another attempt.
  isBroken = false;
  change("fragile", { updatedAt: new Date(2) });
  settle(() => text("late "));
  await sees("first mended late last ");

  // Compares the elements themselves: after the swap, the one that stood at index 0 must be found
  // at index 1, moved and not made again.
  const [first] = page.querySelectorAll(".widget-text");
  change("group", { childrenIds: ["last ", "first "] });
  await sees("last first ");
  expect(page.querySelectorAll(".widget-text")[1]).toBe(first);
});

test("rows inside rows are drawn at any depth; one that leads back to itself is drawn once", async () => {
  const depth = 40;
  // Makes the rows "level 0" to "level 39", each holding the next. "level 40" is a group that
  // holds "level 0" again, which closes the circle, and a text beside it. The 40 rows counted
  // below show that the second "level 0" is not drawn.
  for (let level = 0; level < depth; level++)
    widget(`level ${level}`, "GroupColumns", { childrenIds: [`level ${level + 1}`] });
  widget(`level ${depth}`, "Group", { childrenIds: ["level 0", "deep "] });
  text("deep ");
  show("level 0");
  await sees("deep ");
  expect(page.querySelectorAll(".group-columns")).toHaveLength(depth);
});

test("a widget stands in the element that its settings name, whatever its group stands in", async () => {
  widget("framed", "Group", { tagName: "article", childrenIds: ["plain", "noted", "odd"] });
  text("plain");
  text("noted", { tagName: "aside" });
  text("odd", { tagName: "script" });
  show("framed");
  await sees("plainnotedodd");
  // In document order: the group has its own tag, "plain" names none and gets a section, "noted"
  // gets its aside, and "script" is not accepted, so "odd" falls back to a section.
  expect([...page.querySelectorAll("[data-m=section]")].map(({ localName }) => localName)).toEqual([
    "article",
    "section",
    "aside",
    "section",
  ]);
});

// Each row holds the device setting, then whether the widget shows with `isMobile` true, then with
// false. Without a setting it shows on both.
test.each([
  [undefined, true, true],
  ["mobile", true, false],
  ["laptop", false, true],
])("a widget for %s is shown on phones: %s, elsewhere: %s", async (onlyForDevice, onPhones, elsewhere) => {
  text(`for ${onlyForDevice}`, { onlyForDevice });
  for (const [isMobile, isShown] of [
    [true, onPhones],
    [false, elsewhere],
  ]) {
    show(`for ${onlyForDevice}`, { isMobile });
    await sees(isShown ? `for ${onlyForDevice}` : "");
  }
});

test("a row that not everybody may see is empty for the others; the page's own sections are for all", async () => {
  text("secret");
  for (const type of ["GroupColumns", "GroupContent"])
    widget(type, type, { childrenIds: ["secret"], _mode: "custom", rolesIds: ["chosen"] });
  // Both rows carry the same roles, yet the section of the page shows its text before any
  // permission exists.
  show("GroupContent");
  await sees("secret");
  show("GroupColumns");
  // An absent row would give undefined here, so the row must be drawn, with nothing in it.
  expect(page.querySelector(".group-columns")?.textContent).toBe("");
  // Anonymous visitors get the right to read widgets meant for the role "chosen". The row fills
  // without being shown again, because it follows the permissions.
  settle(() => {
    put(C.PERMISSIONS_ROLES, "chosen", { name: "chosen" });
    put(C.PERMISSIONS_ROLES, "visitors", { name: SOURCE_ROLES.ANONYMOUS });
    const rule = { can: [CRUD.READ], group: GROUPS.WIDGETS };
    put(C.PERMISSIONS, "rule", { ...rule, sourceIds: ["visitors"], targetIds: ["chosen"] });
  });
  await sees("secret");
});

test("columns have the width that their style says, except in a tab", async () => {
  put(C.STYLE_SETTINGS, "half", { type: "GroupWidget", styles: { widgetWidth: "50%" } });
  text("inside");
  widget("column", "Group", { childrenIds: ["inside"], styleSettingId: "half", widgetName: "One" });
  widget("row", "GroupColumns", { childrenIds: ["column"], stackColumns: true });
  // "not here" has no record and gets no tab, so the page's text is the name "One" followed by the
  // content "inside".
  widget("tabs", "Tabs", { childrenIds: ["column", "not here"] });
  // Looks the element up at each call, since the tabs draw another one than the row did.
  const style = () => page.querySelector<HTMLElement>(".group")?.style;
  show("row");
  await sees("inside");
  expect(style()).toMatchObject({ width: "50%", flexBasis: "50%" });
  expect(page.querySelector(".group-columns")?.className).toContain("stack-columns");
  show("tabs");
  await sees("Oneinside");
  expect(style()).toMatchObject({ width: "", flexGrow: "1" });
});

// Each row names a layout type, the text of its sections in order, and the classes expected on its
// element.
test.each([
  ["PageLayout", "head content foot ", "with-header"],
  ["PageLayoutDoubleFooter", "head content foot bar ", "with-header with-sticky-footer"],
  ["PageLayoutStickyFooter", "head content bar ", "with-header with-sticky-footer"],
  ["ListLayout", "head content ", "with-header"],
  ["ContentOnlyLayout", "content ", ""],
])("%s shows %s", async (type, shown, classes) => {
  for (const name of ["head ", "content ", "foot ", "bar ", "own head "]) {
    // The sections made for the first row of the table are still there for the next ones and must
    // not be inserted twice.
    if (getCollection(C.WIDGET_CONFIGS).findOne(name)) continue;
    text(name);
    widget(`section ${name}`, "GroupContent", { childrenIds: [name] });
  }
  // Each layout gets all three ids, and its type decides which it draws: "ListLayout" leaves out
  // both the foot and the bar.
  const sections = { headerId: "section head ", footerId: "section foot ", stickyFooterId: "section bar " };
  widget(type, type, sections);
  put(C.PAGES, `plain ${type}`, { contentId: "section content ", customSectionClassName: "mine" });
  // This page drops the footer and puts its own head in place of the shared one, under the id that
  // the layout names.
  put(C.PAGES, `special ${type}`, {
    contentId: "section content ",
    skipShowWidgetTypes: ["GroupFooter"],
    customLayoutSections: [
      { mainLayoutSectionId: "section head ", customLayoutSectionId: "section own head " },
    ],
  });
  const pageOf = (id: string) => getCollection(C.PAGES).findOne(id);
  show(type, { page: pageOf(`plain ${type}`) });
  await sees(shown);
  expect(page.querySelector(".group-layout")?.className).toContain(`mine ${classes}`.trim());
  expect(page.querySelector(".with-footer")).toBeNull();

  show(type, { page: pageOf(`special ${type}`) });
  // For "PageLayout", "head content foot " becomes "own head content ". "ContentOnlyLayout" has
  // neither part, so its text stays the same.
  await sees(shown.replace("head", "own head").replace("foot ", ""));
  expect(page.querySelector(".with-footer") !== null).toBe(shown.includes("foot"));
});

test("the head of a page shows that something is loading", async () => {
  widget("layout", "ListLayout");
  // The page and its content come from the test of the layouts, which has to run before. The
  // layout names no header, so the content alone is the text.
  show("layout", { page: getCollection(C.PAGES).findOne("plain ListLayout") });
  await sees("content ");
  expect(page.querySelector("[role=progressbar]")).toBeNull();
  settle(() => store.dispatch(showLoading()));
  expect(page.querySelectorAll("[role=progressbar]")).toHaveLength(1);
});

test("a page knows its widgets by name, to scroll to them", async () => {
  text("far below");
  show("far below");
  await sees("far below");
  expect(store.getState().scrollTarget.has("widget-far below")).toBe(true);
  // Taking the widget off the page must also remove its name, or the page would offer a target
  // that is gone.
  draw(null);
  expect(store.getState().scrollTarget.has("widget-far below")).toBe(false);
});

test("a page ends with a word about cookies, until somebody has read it", async () => {
  text("hello ");
  widget("root", "Layouts", { childrenIds: ["hello "] });
  show("root");
  // The text may come before the notice does, so this waits for both, with the widget first.
  await vi.waitFor(() => expect(page.textContent).toMatch(/^hello .*cookies/));
  settle(() => page.querySelector<HTMLElement>("#cookie-accept-button")?.click());
  await sees("hello ");
  // Drawing the root again must not bring the notice back; the mark in the browser's storage
  // records that it was closed.
  show("root");
  await sees("hello ");
  expect(localStorage.getItem("COOKIE_POPUP_CLOSED_KEY")).toBe("1");
});

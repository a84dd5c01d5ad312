/*
 * Exercises widget styling in a real document tree. One test mounts a composed widget, fills the
 * collections and follows its computed style through a series of edits; the other calls
 * `getCssStyles` directly to see when a sheet is replaced. Both inspect `document.head`, which is
 * emptied before each test.
 */
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import "korvessa-collections/collections/communities/communities";
import "korvessa-collections/collections/style-settings";
import "korvessa-collections/collections/widget-configs/widget-configs";
import { getCollection } from "korvessa-platform/collection/registry";
import { styleNames } from "korvessa-ui/composers/style-names/style-names";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { getCssStyles } from "korvessa-ui/composers/with-widget-data/get-css-styles-builder";
import { withWidgetData } from "korvessa-ui/composers/with-widget-data/with-widget-data";
import type { StyledWidgetProps } from "korvessa-ui/composers/with-widget-data/with-widget-data";
import { openPage, settle } from "korvessa-ui/testing";
import { compose } from "korvessa-ui/util/compose/composer";
import { beforeEach, expect, test, vi } from "vitest";

openCache();
const communityId = "styledCommunity23";
const [communities, styleSettings, widgetConfigs] = ["communities", "styleSettings", "widgetConfigs"].map(
  (name) => getCollection(name).table,
);

const Hero = compose(
  withWidgetData({ widgetComponentName: "Hero" }),
  styleNames(),
)(({ styleName, css }: StyledWidgetProps & Readonly<{ styleName: StyleName }>) => (
  <section {...styleName("section", "m-large")}>
    <h1 {...css("title")}>Welcome</h1>
  </section>
));

/**
 * `time` is in milliseconds and becomes part of the cache keys, so a changed style under the same
 * id needs another number.
 */
const style = (_id: string, type: string, styles = {}, time = 1) => ({
  _id,
  type,
  communityId,
  styles,
  updatedAt: new Date(time),
});

// The tests count the head's children or read its first one, so a sheet left by an earlier test
// would upset them.
beforeEach(() => document.head.replaceChildren());

test("a widget is drawn with its style, which follows what changes around it", async () => {
  const { page, draw, close } = openPage(store);
  draw(<Hero widgetConfigId="hero" communityId={communityId} />);
  // Nothing is drawn while the collections are still empty.
  expect(page.innerHTML).toBe("");
  settle(() => {
    communities?.insert({ _id: communityId, theme: "BLUE_ROCK", globalStyleSettingId: "all" });
    styleSettings?.insert(style("all", "Global"));
    styleSettings?.insert(style("around", "GroupWidget"));
    styleSettings?.insert(style("own", "HeroWidget", { minHeight: "300px" }));
    const widget = { communityId, parentId: "group", styleSettingId: "own" };
    widgetConfigs?.insert({ _id: "group", widgetType: "Group", communityId, styleSettingId: "around" });
    widgetConfigs?.insert({ ...widget, _id: "hero", widgetType: "Hero" });
  });
  // The code of the style comes with the first widget of its type.
  await vi.waitFor(() => expect(page.innerHTML).not.toBe(""));
  const [section, title] = page.querySelectorAll("section, h1");
  if (!section || !title) throw new Error("The widget is not drawn");
  const { className } = section;
  expect(className).toMatch(/^widget-hero m-large c-section-\d+$/);
  const drawn = () => [getComputedStyle(section).minHeight, getComputedStyle(title).textAlign];
  // The height is the widget's own value. No inserted setting has an alignment, so `center` comes
  // from the defaults.
  expect(drawn()).toEqual(["300px", "center"]);

  // The time changes along with the styles, since with the old one `computeInheritedSettings`
  // would find the result cached before the edit.
  const change = (id: string, styles: object, time: number) =>
    settle(() => styleSettings?.update({ _id: id }, { $set: { styles, updatedAt: new Date(time) } }));
  change("around", { alignment: "right" }, 2);
  // What is seen stays until the code for the group's style is there too.
  await vi.waitFor(() => expect(drawn()).toEqual(["300px", "right"]));
  // With its own value gone, the height falls back to the default of 550px, while the alignment
  // still comes from the group.
  change("own", {}, 3);
  await vi.waitFor(() => expect(drawn()).toEqual(["550px", "right"]));
  // The group is nearer than the community, so its `right` beats `left`. Nothing nearer sets a
  // heading size, so 80px gets through.
  change("all", { alignment: "left", headingFontSize: "80px" }, 4);
  await vi.waitFor(() =>
    expect([...drawn(), getComputedStyle(title).fontSize]).toEqual(["550px", "right", "80px"]),
  );
  // A replaced sheet keeps its number, so the class names survive the three edits and the head
  // still holds a single element.
  expect(section.className).toBe(className);
  expect(document.head.childElementCount).toBe(1);

  // The community now comes from the store's scope instead of a property.
  settle(() => store.dispatch({ type: "AUTH_SET_SCOPE", payload: { communityId } }));
  draw(<Hero widgetConfigId="hero" />);
  expect(page.querySelector("section")?.className).toBe(className);
  close();
});

test("a sheet gives way to a newer one and to another scope, in its place; an older one changes nothing", () => {
  const ask = (stylesVersion: number, scope = "A") =>
    getCssStyles({ jssStyles: { a: { order: stylesVersion } }, stylesId: "x", stylesVersion, scope });
  const css = ask(5);
  // A second sheet behind the first makes the place visible: if a replacement were appended at the
  // end, `firstElementChild` would be this one.
  getCssStyles({ jssStyles: {}, stylesId: "later", stylesVersion: 1 });
  const shown = () => document.head.firstElementChild?.textContent;
  expect(ask(5)).toBe(css);
  // The present version 5 is greater than 4, so the sheet stays and the very same function comes
  // back.
  expect(ask(4)).toBe(css);
  expect(shown()).toContain("order:5;");
  expect(ask(6)("a", ["b", { c: true }])).toEqual({ className: `b c ${css("a").className}`, "data-m": "a" });
  expect(shown()).toContain("order:6;");
  // Version 2 is lower than the present 6, but a different scope replaces the sheet whatever its
  // version.
  ask(2, "A-M");
  expect(shown()).toContain("order:2;");

  const error = vi.spyOn(console, "error").mockReturnValue();
  // An unknown part keeps the caller's classes but gets no `data-m`, and the mistake is logged
  // rather than thrown.
  expect(css("typo", "b")).toEqual({ className: "b" });
  expect(String(error.mock.calls)).toContain('Style name "typo" does not exist');
  error.mockRestore();
});

/*
 * Drives the widget collection through its public calls and checks the trees, counts, names,
 * links, images and styles that are stored afterwards. Each test asks for a new embedded store,
 * while the community id stays the same for the whole run, so lookups by type and total counts
 * rely on nothing being left from the test before. Helpers build a page or a site and turn a tree
 * into nested arrays that can be compared at once.
 */
import { randomId } from "korvessa-platform/random";
import { Engine } from "korvessa-platform/store/engine";
import { Layout } from "korvessa-platform/store/layout";
import { narrow } from "korvessa-platform/store/narrow";
import type { Store } from "korvessa-platform/store/store";
import { embeddedStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import { ImagesCollection } from "korvessa-collections/collections/images";
import { NavLinks } from "korvessa-collections/collections/nav-links/nav-links";
import Pages from "korvessa-collections/collections/pages";
import { Sites } from "korvessa-collections/collections/sites/sites";
import { StyleSettingsCollection as StyleSettings } from "korvessa-collections/collections/style-settings";
import { findWidgetInPage } from "korvessa-collections/collections/widget-configs/find-in-page";
import Widgets from "korvessa-collections/collections/widget-configs/widget-configs";
import type WidgetConfig from "korvessa-collections/models/widget-config";
import { Layouts, PageLayout } from "korvessa-collections/obj-factories/widget-configs/defaults";
import WIDGETS from "korvessa-utilities/constants/widgets";
import { beforeEach, expect, test, vi } from "vitest";

const communityId = randomId();
let store: Store;

beforeEach(() => void (store = embeddedStore()));

const record = (id: string): WidgetConfig => Widgets.findOne(id) ?? expect.fail(`no widget ${id}`);
/**
 * Takes the first match, so it suits a test only while one widget of that type matters.
 */
const byType = (widgetType: string): WidgetConfig =>
  Widgets.findOne({ communityId, widgetType }) ?? expect.fail(`no ${widgetType}`);
/**
 * Reads the stored document from the table, not the model made from it.
 */
const contentCount = (id: string): unknown =>
  Widgets.table.find({ selector: { _id: id } })[0]?.["contentCount"];

/**
 * A widget without children is a bare string, one with children an array that starts with its own
 * name. So "Group" is an empty group and ["Group", "Separator"] a group that holds one separator.
 */
type Outline = string | readonly [string, ...Outline[]];

/** A widget's name, or its type, with those that it holds. */
function outline(widget: WidgetConfig): Outline {
  const name = widget.widgetName ?? widget.widgetType;
  const children = widget.getChildren().map(outline);
  return children.length > 0 ? [name, ...children] : name;
}

function newPage(name = "News") {
  // Inserting the page alone must already have made its content widget with a first group in it;
  // the helper fails if either is absent.
  const page = Pages.findOne(Pages.insert({ name, communityId })) ?? expect.fail();
  const content = page.contentWidgetConfig() ?? expect.fail();
  const group = content.getChildren()[0] ?? expect.fail();
  return { page, content, group };
}

test("an administrator builds a page, moves its widgets and takes some away", () => {
  const { page, content, group } = newPage();
  Widgets.addToPage({ page, widgetType: WIDGETS.TEXT, options: { value: "<p>We <b>open</b></p>" } });
  const heading = { widgetType: WIDGETS.TEXT_HEADING, value: "Welcome" };
  // The place is given by type here and by id for the heading below. Text, then Separator before
  // it, then Welcome before the text gives Separator, Welcome, We open.
  Widgets.addToPage({ page, widgetType: WIDGETS.SEPARATOR, beforeWidgetType: WIDGETS.TEXT });
  const text = byType(WIDGETS.TEXT);
  Widgets.addToGroup({ widgetGroup: group, widgetConfig: heading, nextWidgetConfigId: text._id });
  // No child has this random id as its own, so the columns go to the end instead of being refused.
  const columns = Widgets.addToGroup({
    widgetGroup: group,
    widgetConfig: { widgetType: WIDGETS.GROUP_COLUMNS },
    nextWidgetConfigId: randomId(),
  });
  expect(outline(content)).toEqual([
    "GroupContent",
    ["Group", "Separator", "Welcome", "We open", ["Group", "Group", "Group"]],
  ]);
  // The count is not one of direct children: the content widget holds a single group and still
  // counts 4, and columns with two empty groups count 0.
  expect([contentCount(group._id), contentCount(content._id), contentCount(columns)]).toEqual([4, 4, 0]);
  // The heading and the columns were added after the text was read, and placing neighbours must
  // not write to the text itself.
  expect(record(text._id).updatedAt).toEqual(text.updatedAt);
  // Nobody passed a page id for the heading, the columns or the two groups inside them, so it has
  // to be handed down from the group.
  expect(new Set(Widgets.find({ communityId }).map(({ pageId }) => pageId))).toEqual(new Set([page._id]));

  const [left, right] = record(columns).getChildren();
  if (!left || !right) expect.fail();
  expect(StyleSettings.findOne(left.styleSettingId)).toMatchObject({
    type: "GroupWidget",
    styles: { widgetWidth: "50%" },
  });
  // Naming a stored widget by its id among the children of another moves it: the old group drops
  // from 4 to 3 and the columns rise from 0 to 1.
  Widgets.update(right._id, { $set: { children: [{ _id: text._id }] } });
  expect(outline(record(columns))).toEqual(["Group", "Group", ["Group", "We open"]]);
  expect([contentCount(group._id), contentCount(columns)]).toEqual([3, 1]);
  // The left group stands inside these columns, so this move would make a circle of parents and
  // children.
  expect(() => Widgets.update(left._id, { $set: { children: [{ _id: columns }] } })).toThrow("into itself");

  // The text went into the right column before, so it leaves with the columns. Content, group,
  // separator and heading make the 4 that remain, and no style outlives its widget.
  Widgets.remove(columns);
  expect(outline(record(content._id))).toEqual(["GroupContent", ["Group", "Separator", "Welcome"]]);
  expect([Widgets.find({ communityId }).count(), StyleSettings.find({ communityId }).count()]).toEqual([
    4, 0,
  ]);
});

test("a page has one board, and no widgets of unknown types", () => {
  const { page, group } = newPage();
  const forumId = randomId();
  Widgets.addToPage({ page, widgetType: WIDGETS.MESSAGES_LIST, options: { forumId } });
  expect(byType(WIDGETS.MESSAGES_LIST)).toMatchObject({ forumMode: "linked", forumId });
  expect(findWidgetInPage(page, WIDGETS.MESSAGES_LIST)).toBe(true);
  // Gives back a function, since toThrow has to make the call itself to catch the error.
  const add = (widgetType: string) => () =>
    Widgets.addToGroup({ widgetGroup: group, widgetConfig: { widgetType } });
  expect(add(WIDGETS.MESSAGES_LIST)).toThrow("Only one message list widget is allowed per page");
  expect(add("Unheard")).toThrow('No WidgetConfig defined for "Unheard".');
  // Both refusals come before anything is attached, so the group still holds just the first list.
  expect(record(group._id).childrenIds).toHaveLength(1);
});

const long = "A text about everything that happens on the first day of the event";

// A long text is cut at a space, so no word is halved. Markup without text falls back to the
// friendly name of the type. For the image, "Image - " takes 8 characters, the x's 89 and the dots
// 3, which makes the limit of 100.
test.each([
  [{ widgetType: WIDGETS.TEXT, value: `<p>${long}</p>` }, "A text about everything that happens on the..."],
  [{ widgetType: WIDGETS.TEXT, value: "<p></p>" }, "Text"],
  [{ widgetType: WIDGETS.TEXT, widgetName: "Mine", hasCustomWidgetName: true }, "Mine"],
  [{ widgetType: WIDGETS.IMAGE, image: { url: "/a.png", filename: "hall.png" } }, "Image - hall.png"],
  [
    { widgetType: WIDGETS.IMAGE, image: { url: "/a.png", filename: `${"x".repeat(200)}.png` } },
    `Image - ${"x".repeat(89)}...`,
  ],
  [{ widgetType: WIDGETS.PHOTO, photoType: WIDGETS.PHOTO_FLAT }, "Photo"],
])("%j is called %s, also after a change", (widget, name) => {
  const id = Widgets.insert({ ...widget, communityId });
  expect(record(id).widgetName).toBe(name);
  // This change says nothing about text, image or name, so the name has to be worked out from the
  // stored fields together with the new ones, and must come out the same.
  Widgets.update(id, { $set: { tagName: "div" } });
  expect(record(id).widgetName).toBe(name);
});

/** A site with one layout, whose header has a menu with a group of links. */
function newSite() {
  const layout = Layouts.build({}, { scope: { communityId } });
  const siteId = Sites.insert({ type: "EVENT_APP", communityId, mainLayout: layout });
  const root = byType(WIDGETS.LAYOUTS);
  const pageLayout = PageLayout.build({}, { scope: { communityId } });
  // Giving the root a built page layout as a child stores that whole tree, which is why a header
  // can be found by type right after.
  Widgets.update(root._id, { $set: { children: [pageLayout] } });
  const headerId = byType(WIDGETS.GROUP_HEADER)._id;
  const widgetGroup = record(headerId).getChildren()[0] ?? expect.fail();
  const menuId = Widgets.addToGroup({ widgetGroup, widgetConfig: { widgetType: WIDGETS.NAVIGATION } });
  const link = { communityId, widgetConfigId: menuId };
  // Links hang on the menu by widgetConfigId and on each other by parentId, so "Maps" stands under
  // "More" in the same menu.
  const parentId = NavLinks.insert({ ...link, name: "More", isParent: true });
  NavLinks.insert({ ...link, name: "Maps", parentId });
  return { siteId, root: record(root._id), headerId, menuId };
}

test("a page can have its own copy of a layout's section", () => {
  const { headerId, menuId } = newSite();
  const { page } = newPage();
  vi.spyOn(console, "warn").mockReturnValue();
  // Taken before the copy, to show later that neither copying nor removing the copy alters the
  // shared section.
  const before = outline(record(headerId));
  const id = Widgets.createCustomLayoutSection({ mainLayoutSectionId: headerId, pageId: page._id });
  expect(Pages.findOne(page._id)?.customLayoutSections).toEqual([
    { mainLayoutSectionId: headerId, customLayoutSectionId: id },
  ]);
  expect(outline(record(id))).toEqual(before);
  // The menu in the copy is told apart from the shared one by its page id, which the shared one
  // lacks.
  const menu = Widgets.findOne({ widgetType: WIDGETS.NAVIGATION, pageId: page._id });
  const links = NavLinks.find({ widgetConfigId: menu?._id }).fetch();
  const [more, maps] = links;
  // The copied "Maps" has to point to the copied "More"; keeping the old parentId would tie it to
  // a link of the shared menu.
  expect(links).toMatchObject([{ name: "More" }, { name: "Maps", parentId: more?._id }]);
  expect(NavLinks.find({ widgetConfigId: menuId }).map(({ _id }) => _id)).not.toContain(maps?._id);

  Widgets.removeCustomLayoutSection({ customLayoutSectionId: id, pageId: page._id });
  expect(Pages.findOne(page._id)?.customLayoutSections).toEqual([]);
  expect(outline(record(headerId))).toEqual(before);
  vi.restoreAllMocks();
});

test("the root of the layouts knows what stands below it on no page, and layouts stay", () => {
  const { root, headerId, menuId } = newSite();
  // A function, because the list must be read afresh after each change.
  const known = () => record(root._id).rootDependenciesIds ?? [];
  // A null in the selector also matches widgets that have no pageId at all.
  const below = Widgets.find({ communityId, pageId: null, _id: { $ne: root._id } }).map(({ _id }) => _id);
  // Sorted on both sides, as the order in the list carries no meaning here.
  expect(known().toSorted()).toEqual(below.toSorted());

  const { group } = newPage();
  // Moving the menu onto a page gives it that page's id, and with a page it no longer belongs in
  // the root's list.
  Widgets.update(group._id, { $set: { children: [{ _id: menuId }] } });
  expect(record(menuId).pageId).toBe(group.pageId);
  expect(known()).not.toContain(menuId);

  // Both types are asked for and both are kept, so the selector ends up matching nothing and the
  // result is 0 instead of an error.
  expect(Widgets.remove({ communityId, widgetType: { $in: [WIDGETS.LAYOUTS, WIDGETS.PAGE_LAYOUT] } })).toBe(
    0,
  );
  const count = Widgets.find({ communityId }).count();
  const second = Widgets.insert({ widgetType: WIDGETS.LAYOUTS, communityId });
  vi.spyOn(console, "warn").mockReturnValue();
  // A second root for the same community may go, with a warning that is silenced here, and
  // whatever was stored along with it must go too, as the count shows.
  expect(Widgets.remove(second)).toBe(1);
  vi.restoreAllMocks();
  expect(Widgets.find({ communityId }).count()).toBe(count);

  Widgets.remove(headerId);
  expect(known()).not.toContain(headerId);
  // The page layout forgets the removed header and keeps its three other children.
  expect(byType(WIDGETS.PAGE_LAYOUT).childrenIds).toHaveLength(3);
});

test("ready-made groups are put at the end of a group; stored ones serve as models", () => {
  const { page, group } = newPage();
  const place = { communityId, pageId: page._id, parentId: group._id };
  const feature = Widgets.insertFromBlueprint("FeatureLeft", place) ?? expect.fail();
  const list = Widgets.insertFromBlueprint("IconList", place, { count: 3 }) ?? expect.fail();
  expect(record(group._id).childrenIds).toEqual([feature, list]);
  expect(outline(record(feature))).toEqual([
    "Feature (Left)",
    ["Group", "Image"],
    ["Group", "Heading", "Text", "Button"],
  ]);
  expect(record(list).getChildren()).toHaveLength(3);
  // The feature shows one image widget in its outline, which leaves three marked images for the
  // list of three.
  expect(ImagesCollection.find({ communityId, isFromWidget: true }).count()).toBe(4);

  const other = newPage("Other");
  const copy = Widgets.insertFromBlueprint(feature, {
    communityId,
    pageId: other.page._id,
    parentId: other.group._id,
  });
  // The model is removed before the copy is looked at, so anything the two still shared would be
  // missing from the copy now.
  Widgets.remove(feature);
  expect(outline(record(copy ?? ""))).toEqual([
    "Feature (Left)",
    ["Group", "Image"],
    ["Group", "Heading", "Text", "Button"],
  ]);
  const image = Widgets.findOne({ pageId: other.page._id, widgetType: WIDGETS.IMAGE });
  expect(ImagesCollection.find({ widgetConfigId: image?._id }).count()).toBe(1);
  // An id that belongs to no stored widget gives undefined and does not throw.
  expect(Widgets.insertFromBlueprint(randomId(), place)).toBeUndefined();
});

test("a style that two widgets share goes with the last of them", () => {
  const styleSetting = { type: "TextWidget", styles: {} };
  const first = Widgets.insert({ widgetType: WIDGETS.TEXT, communityId, styleSetting });
  const { styleSettingId } = record(first);
  // The second widget refers to the stored style by id, while the first brought it along as an
  // object.
  const second = Widgets.insert({ widgetType: WIDGETS.TEXT, communityId, styleSettingId });
  Widgets.remove(first);
  expect(StyleSettings.findOne(styleSettingId)).toBeDefined();
  Widgets.remove(second);
  expect(StyleSettings.findOne(styleSettingId)).toBeUndefined();
});

test("samples stay samples until somebody edits them", () => {
  const children = [{ widgetType: WIDGETS.TEXT, value: "A", isSample: true }];
  const id = Widgets.insert({ widgetType: WIDGETS.GROUP, communityId, isSample: true, children });
  // Storing the child and counting it must not pass for an edit, so the count is 1 and the group
  // is still a sample.
  expect([contentCount(id), record(id).isSample]).toEqual([1, true]);
  Widgets.update(id, { $set: { tagName: "div" } });
  expect(record(id).isSample).toBe(false);
});

test("no change of a page looks through the widgets of its community", () => {
  newSite();
  const { page, group } = newPage();
  const asked: object[] = [];
  const { table } = Widgets;
  const [find, count] = [table.find.bind(table), table.count.bind(table)];
  const note = (selector: object) => asked.push(selector);
  vi.spyOn(table, "find").mockImplementation((query) => (note(query.selector), find(query)));
  vi.spyOn(table, "count").mockImplementation((query) => (note(query.selector), count(query)));
  for (const method of ["update", "remove"] as const) {
    // These two take the selector as their first argument, where find and count take a query that
    // contains it.
    const write = table[method].bind(table);
    vi.spyOn(table, method).mockImplementation((selector: object, ...others: never[]) => {
      note(selector);
      return Reflect.apply(write, table, [selector, ...others]);
    });
  }
  Widgets.addToPage({ page, widgetType: WIDGETS.GROUP_COLUMNS });
  Widgets.addToPage({ page, widgetType: WIDGETS.TEXT, beforeWidgetType: WIDGETS.GROUP_COLUMNS });
  Widgets.update(byType(WIDGETS.TEXT)._id, { $set: { value: "B" } });
  Widgets.remove(group._id);
  vi.restoreAllMocks();

  // Opens the store's file a second time to ask how SQLite would run the collected selectors.
  const engine = new Engine(store.engine.file);
  const layout = Layout.read(engine, "widgetConfigs") ?? expect.fail();
  const plans = asked.flatMap((selector) => {
    const { sql, values } = narrow(layout, { ...selector });
    // A selector that yields no SQL becomes WHERE 1, which shows up as a scan and is caught below.
    const rows = engine.all(
      `EXPLAIN QUERY PLAN SELECT document FROM ${layout.table} WHERE ${sql || 1}`,
      values,
    );
    // The fourth column of a query plan row is its readable detail.
    return rows.map((row) => `${String(row[3])} for ${JSON.stringify(selector)}`);
  });
  engine.close();
  // Guards against passing with an empty list, should the spies have noted nothing.
  expect(plans.length).toBeGreaterThan(20);
  // What can find nothing is answered without looking.
  const looking = plans.filter((plan) => !plan.includes('{"$in":[]}'));
  // Two plans are forbidden: a scan of the whole table, and an index used by community alone. A
  // plan with (communityId=?) fails, one with (communityId=? AND pageId=?) does not match.
  expect(looking.filter((plan) => /^SCAN widgetConfigs|\(communityId=\?\)/.test(plan))).toEqual([]);
});

test("a group can be for some only", () => {
  const insert = (_mode: string) => Widgets.insert({ widgetType: WIDGETS.GROUP_COLUMNS, communityId, _mode });
  const roles = (id: string) =>
    record(id)
      .getRoles()
      .map(({ name }) => name);
  expect([roles(insert("default")), roles(insert("private"))]).toEqual([[], ["widget-private"]]);
  const id = insert("private");
  // The old role ids are sent along with the new mode, and the mode has to win over them.
  Widgets.update(id, { $set: { _mode: "default", rolesIds: record(id).rolesIds } });
  expect(roles(id)).toEqual([]);
});

test("a new group holds what its maker says, not what its type would have", () => {
  // Columns made without childrenIds come with two groups, so an empty list must count as an
  // answer and not as a gap to fill.
  const id = Widgets.insert({ widgetType: WIDGETS.GROUP_COLUMNS, communityId, childrenIds: [] });
  expect(record(id).getChildren()).toEqual([]);
});

/*
 * Tests the walks over a stored widget tree and the switch to talk now. Before each test a new
 * store gets one community with its tree and menu links, and the two provided operations get
 * simple versions that record a page id or add one link. The tests then work through
 * getCollection, as the tested functions do.
 */
import { DocumentCollection } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Selector } from "korvessa-platform/documents/types";
import { testStore } from "korvessa-platform/store/testing";
import {
  desktopHeaderLinks,
  enableTalkNow,
  isTalkNowEnabled,
  systemPageReset,
} from "korvessa-utilities/common/enable-talk-now";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { getWidgetConfigWithAncestors, WidgetUtils } from "korvessa-utilities/common/widgets-utils";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { beforeEach, expect, test } from "vitest";

const communityId = "event";

/** The operations that collections above this layer add. */
class Widgets extends DocumentCollection {
  addToGroup = ({ widgetGroup, widgetConfig }: { widgetGroup: unknown; widgetConfig: object }) => {
    const id = this.insert({ ...widgetConfig });
    // The child's id exists only after the insert, and $push puts it behind the children already
    // there.
    this.update(textOf(widgetGroup, "_id") ?? "", { $push: { childrenIds: id } });
    return id;
  };
}

/**
 * The column also names "lost", which has no document, so the walks meet a child that cannot be
 * found.
 */
const TREE: readonly [id: string, widgetType: string, childrenIds?: readonly string[]][] = [
  ["root", "Layouts", ["layout"]],
  ["layout", "PageLayout", ["head"]],
  ["head", "GroupHeader", ["group"]],
  ["group", "Group", ["logo", "row"]],
  ["logo", "Logo"],
  ["row", "GroupColumns", ["column"]],
  ["column", "Group", ["menu", "lost"]],
  ["menu", "Navigation"],
];

/**
 * Reads the table itself and so gets stored documents, not what a collection's transform makes of
 * them.
 */
const all = (name: string, selector = {}) => getCollection(name).table.find({ selector });
const reset: string[] = [];

beforeEach(() => {
  testStore();
  for (const name of Object.values(COLLECTIONS_NAMES)) new DocumentCollection(name);
  // Comes after the loop, which has already made a plain collection of this name; getCollection is
  // to find this one, with addToGroup. The communities below are made again for the same reason,
  // to get their transform.
  const widgets = new Widgets(COLLECTIONS_NAMES.WIDGET_CONFIGS);
  for (const [_id, widgetType, childrenIds] of TREE)
    widgets.insert({ _id, widgetType, childrenIds, communityId });
  const links = getCollection(COLLECTIONS_NAMES.NAV_LINKS);
  for (const name of ["Agenda", "Account"]) links.insert({ name, widgetConfigId: "menu", communityId });
  new DocumentCollection(COLLECTIONS_NAMES.COMMUNITIES, {
    transform: (community) => ({ isSomeFeatureEnabled: () => memberOf(community, "hasTalkNow") }),
  }).insert({ _id: communityId, hasTalkNow: true });

  // The array is shared by all tests of the file, so it is emptied in place.
  reset.length = 0;
  systemPageReset.provide((pageId) => reset.push(pageId));
  desktopHeaderLinks.provide((widgetConfigId) => links.insert({ name: "My profile", widgetConfigId }));
});

test("a tree is walked down from a widget, and up to the root of the layouts", () => {
  // Depth first: "logo" is done before "row" is entered. "lost" is left out because it has no
  // document.
  expect(WidgetUtils.getChildrenTreeIds("group")).toEqual(["group", "logo", "row", "column", "menu"]);
  expect(WidgetUtils.getChildrenTreeIds("lost")).toEqual([]);
  // Shortens each result to its childrenIds followed by the ids of its ancestors, outermost first.
  const ancestorsOf = (selector: Selector) =>
    getWidgetConfigWithAncestors(communityId, selector).map(({ childrenIds, ancestors }) => [
      childrenIds,
      ...ancestors.map(({ _id }) => _id),
    ]);
  // The menu has no children, so it comes once with childrenIds undefined. The root of the layouts
  // is not among the ancestors.
  expect(ancestorsOf({ widgetType: "Navigation" })).toEqual([
    [undefined, "layout", "head", "group", "row", "column"],
  ]);
  // The group has two children and so comes twice, with one child's id each time and the same
  // ancestors.
  expect(ancestorsOf({ _id: "group" })).toEqual([
    ["logo", "layout", "head"],
    ["row", "layout", "head"],
  ]);
  expect(getWidgetConfigWithAncestors("other", { widgetType: "Navigation" })).toEqual([]);
});

test("talk now gets its header once, with the links of the menu that it replaces", () => {
  getCollection(COLLECTIONS_NAMES.PAGES).insert({
    _id: "details",
    communityId,
    systemPageType: "ORGANIZATION_DETAILS",
  });
  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
  profiles.insert({ _id: "staff", communityId, staffOrganizationId: "o" });
  profiles.insert({
    _id: "not",
    communityId,
    staffOrganizationId: "o",
    membership: { isTalkNowStaff: false },
  });
  profiles.insert({ _id: "guest", communityId });

  // The community has the feature, but there is no desktop header yet.
  expect(isTalkNowEnabled(communityId)).toBe(false);
  enableTalkNow(communityId);
  // The second call must add neither another header nor another "My profile" link.
  enableTalkNow(communityId);
  expect(isTalkNowEnabled(communityId)).toBe(true);

  const headers = all(COLLECTIONS_NAMES.WIDGET_CONFIGS, { widgetType: "DesktopHeader" });
  expect(headers).toMatchObject([{ widgetName: "Desktop Header", communityId }]);
  const [widgetConfigId] = headers.map(({ _id }) => _id);
  // "Agenda" has moved from the menu to the header, while "Account" is gone.
  expect(all(COLLECTIONS_NAMES.NAV_LINKS)).toMatchObject([
    { name: "Agenda", widgetConfigId },
    { name: "My profile", widgetConfigId },
  ]);
  expect(all(COLLECTIONS_NAMES.WIDGET_CONFIGS, { _id: { $in: ["row", "menu"] } })).toEqual([]);
  // The page is reset on each call, also on the second, which adds no header.
  expect(reset).toEqual(["details", "details"]);
  // Only a profile with a staff organization becomes talk now staff. An explicit false stays, and
  // the guest gets no membership at all.
  expect(all(COLLECTIONS_NAMES.PEOPLE_PROFILES).map((profile) => profile["membership"])).toEqual([
    { isTalkNowStaff: true },
    { isTalkNowStaff: false },
    undefined,
  ]);
});

test("a community without the feature or the pages for it stays as it is", () => {
  expect(() => enableTalkNow(communityId)).toThrow("has no page for organization details");
  // The call failed before it changed any widget, so the tree still has its full count.
  expect(all(COLLECTIONS_NAMES.WIDGET_CONFIGS)).toHaveLength(TREE.length);
  getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).remove("row");
  // The page for organization details is missing here too, so this error also shows that the
  // navigation is looked for first.
  expect(() => enableTalkNow(communityId)).toThrow("has no navigation in a row");

  getCollection(COLLECTIONS_NAMES.WIDGET_CONFIGS).insert({ widgetType: "DesktopHeader", communityId });
  // Now there is a header but no feature, the reverse of the start of the test above; either one
  // alone is not enough.
  getCollection(COLLECTIONS_NAMES.COMMUNITIES).update(communityId, { $set: { hasTalkNow: false } });
  expect(isTalkNowEnabled(communityId)).toBe(false);
});

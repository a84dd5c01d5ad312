/*
 * Tests the copying of an event's content: that it is complete, shares no documents with the base,
 * can go on after a stop, and drops references that lead nowhere. Before each test a base event is
 * made and furnished with things that refer to each other. Ids differ between two events, so they
 * are compared through shapeOf, which puts numbers in the place of ids. The last test works on
 * schemas instead, and holds their id fields against the names of the known resolvers.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { type Fields, isFields, stringify } from "korvessa-platform/ejson";
import { outbox } from "korvessa-platform/jobs/outbox";
import { testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import { cloneAll } from "korvessa-collections/collections/communities/data-creators/event/content/clone-content";
import { widgetResolvers } from "korvessa-collections/collections/communities/data-creators/event/content/widgets";
import "korvessa-communication/server/setup/communication";
import * as widgetSchemas from "korvessa-schema/models/widget-configs";
import { Id, Schema } from "korvessa-platform/schema/schema";
import { textOf } from "korvessa-utilities/common/operation";
import { SITES } from "korvessa-utilities/constants/sites";
import { omit } from "korvessa-vendor/lodash";
import { beforeEach, expect, test, vi } from "vitest";

const communities = getCollection("communities");
const widgets = getCollection("widgetConfigs");
const pages = getCollection("pages");
const navLinks = getCollection("navLinks");
let store: ReturnType<typeof testStore>;
let accountId: string;
let baseId: string;

/**
 * What counts as content in these tests. A collection that is not listed here is neither compared
 * nor counted.
 */
const CONTENT = [
  "sites",
  "pages",
  "pageRoutes",
  "widgetConfigs",
  "navLinks",
  "styleSettings",
  "images",
  "links",
  "filters",
] as const;
/**
 * Content refers to these without owning them, so they are matched by name, key, label and type
 * alone and not by all their fields.
 */
const NAMED = ["labels", "profiles-attributes", "permissions-roles", "messages-forums"] as const;

/**
 * The field "in" keeps documents of different collections apart in the shape, and tells the first
 * test where to update each one.
 */
const contentOf = (communityId: string) =>
  CONTENT.flatMap((name) =>
    getCollection(name)
      .table.find({ selector: { communityId } })
      .map((document) => ({ ...document, in: name })),
  );

/**
 * An event's content without its ids: each document with its fields, in which a number stands for what is referred
 * to. Equal documents that refer to equal ones have the same number, in whatever event.
 */
function shapeOf(communityId: string, numbers: Map<string, number>): string[] {
  // A new text gets the count of texts before it. In an empty map the first is stored with 0, the
  // size becomes 1, and 1 - 1 gives 0 again. It has to be ?? and not ||, because 0 is a number
  // already given.
  const number = (text: string): number => numbers.get(text) ?? numbers.set(text, numbers.size).size - 1;
  const documents = contentOf(communityId);
  const named = NAMED.flatMap((name) =>
    getCollection(name)
      .table.find({ selector: { communityId } })
      .map(
        ({ _id, name: called, key, label, type }) =>
          [_id, number(stringify({ name, called, key, label, type }))] as const,
      ),
  );
  const menus = documents.flatMap((document) => textOf(document, "accountWidgetConfigId") ?? []);
  // The starting numbers are equal for both events, whatever their ids. Later entries of a Map
  // win, so a menu that is also among the documents starts at 0 like them, and -2 is left only for
  // one that is not.
  let ids = new Map<string, number>([
    ...menus.map((id) => [id, -2] as const),
    [communityId, -1],
    ...named,
    ...documents.map(({ _id }) => [_id, 0] as const),
  ]);
  // Replaces strings that are an id as a whole, at whatever depth, and sorts the keys so that the
  // order of writing makes no difference. If "p1" has the number 3, { pageId: "p1", name: "Home" }
  // becomes { name: "Home", pageId: "#3" }.
  const without = (value: unknown): unknown => {
    if (typeof value === "string") return ids.has(value) ? `#${ids.get(value)}` : value;
    if (Array.isArray(value)) return value.map(without);
    if (!isFields(value)) return value;
    const entries = Object.entries(value).map(([name, each]) => [name, without(each)] as const);
    return Object.fromEntries(entries.toSorted(([one], [other]) => (one < other ? -1 : 1)));
  };
  // The id and the two times differ between a document and its copy even when the copy is right.
  const describe = (document: Readonly<Fields>) =>
    stringify(without(omit(document, "_id", "createdAt", "updatedAt")));
  // Each round carries differences one reference further. Where an entry leads to a route and the
  // route to a page, the page's name is in the page's number after round one, in the route's after
  // two and in the entry's after three. The map is replaced when a round is complete, so a round
  // works with the numbers of the one before. The fixed count also ends for documents that refer
  // to each other in a circle.
  for (let round = 0; round < 5; round++)
    ids = new Map([
      ...ids,
      ...documents.map((document) => [document._id, number(describe(document))] as const),
    ]);
  // Sorted, because the two events may list their documents in different orders. Equal texts are
  // kept, so a document copied twice still shows.
  return documents.map(describe).toSorted();
}

/**
 * The insert runs inside outbox.during, and the copy is looked at only after awaiting this. The
 * test of a stopped copy inserts without it, and so finds the row for the copy in the outbox.
 */
const copy = (...types: readonly string[]): Promise<string> =>
  Promise.resolve(
    outbox.during(() =>
      communities.insert({ accountId, name: "This year", baseCommunityId: baseId, featuresToCopy: types }),
    ),
  ).then(String);

/** An event with layouts, two pages, menus, and whatever its widgets can refer to. */
function furnish(communityId: string): void {
  const image = { filename: "a.png", mimetype: "image/png", url: "https://example.org/a.png", size: 1 };
  const collectionName = "people-profiles";
  // Looked up and not inserted: a new community is expected to have these three from the start.
  const labelId = getCollection("labels").findOne({ communityId, collectionName, name: "Speaker" })?._id;
  const attributeId = getCollection("profiles-attributes").findOne({ communityId, collectionName })?._id;
  const forumId = getCollection("messages-forums").findOne({ communityId, type: "general" })?._id;

  const siteId = getCollection("sites").insert({ communityId, type: SITES.EVENT_APP.type });
  const header = widgets.insert({ communityId, widgetType: "DesktopHeader", siteId });
  const mainLayoutId = widgets.insert({
    communityId,
    widgetType: "Layouts",
    siteId,
    children: [{ widgetType: "PageLayout", name: "Frame", stackColumns: false }],
  });
  // The layout was given as a child of the main layout, so its id has to be read back from the
  // parent.
  const [layoutId] = widgets.findOne(mainLayoutId)?.childrenIds ?? [];
  widgets.update(layoutId ?? "", { $set: { headerId: header } });

  const [home, people] = ["Home", "People"].map((name) => pages.insert({ communityId, siteId, name }));
  getCollection("sites").update(siteId, {
    $set: {
      mainLayoutId,
      pageLayouts: [{ pageId: people, layoutId }],
    },
  });
  // The route and the content widget are not inserted here; they are expected to exist once the
  // page does.
  const routeId = getCollection("pageRoutes").findOne({ pageId: people })?._id;
  const parentId = pages.findOne(home)?.contentId;
  // Between them these hold an attribute, an image with a style, a route, a forum, a link and a
  // label. The list of organizations must stay last, because the filter below is attached to
  // held.at(-1).
  const held = [
    { widgetType: "Group", stackColumns: false, name: "Aside" },
    { widgetType: "Attribute", attributeId, displayTitle: false },
    {
      widgetType: "Hero",
      heroImage: image,
      ctaText: "Go",
      styleSetting: { type: "HeroWidget", styles: { minHeight: "9px" } },
    },
    { widgetType: "CtaBar", ctaRoute: { pageRouteId: routeId } },
    { widgetType: "MessagesList", forumMode: "linked", forumId },
    { widgetType: "Links", links: [{ name: "Outside", url: "https://example.org/" }] },
    {
      widgetType: "OrganizationsList",
      groupSortType: "BY_TYPE",
      groupSortOptions: [{ key: "LARGE", name: "Large", labelsIds: [labelId], useColorBorders: false }],
    },
  ].map((widget) => widgets.insert({ ...widget, communityId, pageId: home, parentId }));
  // The parentId of the widgets does not fill the parent's own list. $each appends the ids singly,
  // where a bare $push would add the array as one element.
  widgets.update(parentId ?? "", { $push: { childrenIds: { $each: held } } });
  const searchBy = [{ field: "labelsIds", value: labelId, comparator: "$eq" }];
  const filter = { communityId, name: "Speakers", searchBy };
  getCollection("filters").createOrUpdate({ ...filter, widgetConfigId: held.at(-1) });

  const accountMenu = textOf(widgets.findOne(header), "accountWidgetConfigId");
  // The header and its account menu each get a group with one entry. The group comes first because
  // the entry needs its id as parentId, and the group's childrenIds follow once the entry exists.
  // Both rounds write to the header, so it ends up with the group of the account menu.
  for (const widgetConfigId of [header, accountMenu]) {
    const own = { communityId, widgetConfigId };
    const group = navLinks.insert({ ...own, name: "More", isParent: true, showOnMobile: false });
    const entry = { ...own, name: "People", parentId: group, route: { pageRouteId: routeId } };
    navLinks.update(group, { $set: { childrenIds: [navLinks.insert(entry)] } });
    widgets.update(header, { $set: { accountGroupNavLinkId: group } });
  }
}

beforeEach(() => {
  // Opened before the inserts below, which need a store to go to.
  store = testStore();
  for (const method of ["log", "warn", "error"] as const)
    vi.spyOn(console, method).mockReturnValue(undefined);
  accountId = getCollection("accounts").insert({ companyName: "Acme" });
  baseId = communities.insert({ accountId, name: "Last year" });
  furnish(baseId);
});

/** Whether two events say the same, each with documents of its own. */
function expectSameContent(communityId: string): void {
  // Both events must share one map, so that equal texts get equal numbers. With a map each, the
  // numbers would depend on the order in which the documents are read.
  const numbers = new Map<string, number>();
  expect(shapeOf(communityId, numbers)).toEqual(shapeOf(baseId, numbers));
}

test("the content of an event is made again, and shares nothing with it", async () => {
  // With a second site, and a page inserted without a siteId, the copy also has to deal with a
  // page that names no site.
  getCollection("sites").insert({ communityId: baseId, type: SITES.WEBSITE.type });
  pages.insert({ communityId: baseId, name: "On both sites" });
  // Kept for the last line, after the copy has been changed and emptied.
  const before = contentOf(baseId);
  const communityId = await copy("CONTENT");
  expectSameContent(communityId);
  const template = { accountId, communityId, hasClonedContent: true };
  // The copy must also leave a job for the new event that says its content was cloned.
  expect(
    getCollection("jobs").findOne({ type: "CREATE_TEMPLATE", "data.communityId": communityId })?.data,
  ).toEqual(template);

  // Changes each document of the copy, and then removes them all; one shared with the base would
  // show in the comparison at the end. The schema is bypassed because name is set on documents of
  // every kind.
  for (const { _id, in: name } of contentOf(communityId))
    getCollection(name).update(_id, { $set: { name: "Other" } }, { bypassCollection2: true });
  for (const name of CONTENT) getCollection(name).remove({ communityId });
  expect(pages.find({ communityId }).count()).toBe(0);
  expect(contentOf(baseId)).toEqual(before);
});

test("a copy that was stopped goes on, and makes nothing twice", async () => {
  const communityId = communities.insert({
    accountId,
    name: "This year",
    baseCommunityId: baseId,
    featuresToCopy: ["CONTENT"],
  });
  // Creating the event has left this row, whose data is what cloneAll takes.
  const [row] = store.open("outbox").find({ selector: { type: "cloneContent" } });
  const data = row?.["data"];
  if (!isFields(data)) throw new Error("Nothing is to be copied");
  // Stops the copy at the first insert into each of three collections in turn. Each run starts
  // from what the one before has left, so it has to find and keep the finished documents.
  for (const name of ["widgetConfigs", "pages", "navLinks"] as const) {
    const stop = new AbortController();
    const insert = vi.spyOn(getCollection(name), "insert").mockImplementationOnce(() => {
      stop.abort();
      throw new Error("stopped");
    });
    // This also shows that the run got as far as inserting into the collection, as nothing else
    // throws "stopped".
    await expect(cloneAll(data, stop)).rejects.toThrow("stopped");
    insert.mockRestore();
  }
  await cloneAll(data, new AbortController());
  expectSameContent(communityId);
  // One more run over a finished copy must leave the count as it is.
  const count = contentOf(communityId).length;
  await cloneAll(data, new AbortController());
  expect(contentOf(communityId)).toHaveLength(count);
});

test("what leads nowhere is left out", async () => {
  const siteId = getCollection("sites").findOne({ communityId: baseId })?._id ?? "";
  const sponsors = pages.insert({ communityId: baseId, name: "Sponsors" });
  // A page of this type is not copied, as the list of names below shows, so the route, menu entry
  // and layout that point to it have no counterpart in the new event.
  pages.update(sponsors, { $set: { presetPageType: "Sponsors" } }, { bypassCollection2: true });
  const pageRouteId = getCollection("pageRoutes").findOne({ pageId: sponsors })?._id;
  const menu = widgets.findOne({ communityId: baseId, widgetType: "DesktopHeader" })?._id;
  navLinks.insert({ communityId: baseId, widgetConfigId: menu, name: "Sponsors", route: { pageRouteId } });
  // The account's id is a real id but not that of a widget, so this entry hangs in no menu.
  navLinks.insert({ communityId: baseId, widgetConfigId: accountId, name: "Lost" });
  getCollection("sites").update(siteId, {
    $push: { pageLayouts: { pageId: sponsors, layoutId: menu } },
  });
  const [first, second] = ["One", "Two"].map((name) =>
    widgets.insert({ communityId: baseId, widgetType: "Group", name }),
  );
  // The two groups hold each other, so the copy has to end in spite of the circle, and must drop
  // the account's id, which leads to no widget.
  widgets.update(first ?? "", { $set: { childrenIds: [second, accountId] } });
  widgets.update(second ?? "", { $set: { childrenIds: [first] } });
  const home = pages.findOne({ communityId: baseId, name: "Home" })?.contentId ?? "";
  // Puts the circle under the Home page, so that it is part of a page's content.
  widgets.update(home, { $push: { childrenIds: first } });

  const communityId = await copy("CONTENT");
  expect(pages.find({ communityId }).map(({ name }) => name)).toEqual(["Home", "People"]);
  expect(getCollection("pageRoutes").find({ communityId }).count()).toBe(2);
  expect(getCollection("sites").findOne({ communityId })?.pageLayouts).toHaveLength(1);
  // The entry itself is kept; its route loses the page and keeps just its type.
  expect(navLinks.findOne({ communityId, name: "Sponsors" })?.route).toEqual({ type: "ROUTE" });
  expect(navLinks.findOne({ communityId, name: "Lost" })).toBeUndefined();
  const [one, two] = ["One", "Two"].map((name) => widgets.findOne({ communityId, name }));
  // The circle is rebuilt among the copies, and the account's id is gone from the first list.
  expect([one?.childrenIds, two?.childrenIds]).toEqual([[two?._id], [one?._id]]);
});

test("every reference that a widget can hold is led to a copy", () => {
  // Lists the fields that have the pattern of an id, going down into nested schemas. The ending
  // that marks the elements of an array is cut off, so "childrenIds.$" gives "childrenIds". Nested
  // fields come back under their own name, without that of the field that holds them.
  const idFields = ({ definition }: Schema<object>): string[] =>
    Object.entries(definition).flatMap(([name, field]) => {
      if (typeof field !== "object" || !("type" in field)) return [];
      const { type, regEx } = field;
      if (type instanceof Schema) return idFields(type);
      return regEx === Id.regEx ? [name.replace(/\.\$$/, "")] : [];
    });
  // Only the names of the resolvers are wanted, so empty maps and an account's id in place of a
  // community's will do.
  const cloning = { communityId: accountId, baseCommunityId: baseId, targetLabelsIdBySourceId: {} };
  const further = { attributesIdsBySourceId: {}, surveysIdsBySourceId: {} };
  const known = Object.keys(widgetResolvers("", { ...cloning, ...further }, () => undefined));
  const held = new Set(Object.values(widgetSchemas).flatMap(idFields));
  const own = ["_id", "communityId"];
  // Compared with an empty list and not by a count, so that a failure prints the names of the
  // fields without a resolver.
  expect([...held].filter((name) => ![...known, ...own].includes(name))).toEqual([]);
  // If idFields found nothing, the check above would pass without having tested a single field.
  expect(held.size).toBeGreaterThan(20);
});

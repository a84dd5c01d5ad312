/*
 * Checks the document factories together with the collections that store what they build. The
 * tests build pages, sites, widgets and pictures in a scope, insert some of them, and read the
 * parts back to see that ids, parents and pictures agree. The store is set up anew before each
 * test, while the community's id and the widget collection are shared by the tests.
 */
import { existsSync } from "node:fs";
import { getCollection } from "korvessa-platform/collection/registry";
import { isFields } from "korvessa-platform/ejson";
import { randomId } from "korvessa-platform/random";
import { testStore } from "korvessa-platform/store/testing";
import "korvessa-collections/collections";
import * as images from "korvessa-collections/obj-factories/images/samples/images";
import { Page } from "korvessa-collections/obj-factories/pages/samples/pages";
import { EventApp } from "korvessa-collections/obj-factories/sites";
import { Blueprints } from "korvessa-collections/obj-factories/widget-configs/blueprints";
import * as defaults from "korvessa-collections/obj-factories/widget-configs/defaults";
import { defineFactory } from "korvessa-utilities/common/factories";
import { THEMES } from "korvessa-utilities/constants/themes";
import { valuesOf } from "korvessa-utilities/constants/table";
import WIDGETS from "korvessa-utilities/constants/widgets";
import type { Factory } from "korvessa-vendor/factory";
import { beforeEach, expect, test, vi } from "vitest";

const communityId = randomId();
/**
 * Looked up once, before `testStore` first runs, so this object has to stay usable after each new
 * set-up.
 */
const widgets = getCollection("widgetConfigs");

beforeEach(() => {
  testStore();
  // The mock replaces `console.warn`, so warnings during a test are not printed.
  vi.spyOn(console, "warn").mockReturnValue(undefined);
});

type Built = Readonly<Record<string, unknown>>;

/** A document with all that is nested in it. */
const all = (built: unknown): Built[] =>
  Array.isArray(built)
    ? built.flatMap(all)
    : isFields(built)
      ? [built, ...Object.values(built).flatMap(all)].filter((each) => "_id" in each || each === built)
      : [];

test("a page and a site are stored with their trees, each part knowing its place", () => {
  const scope = { communityId, theme: THEMES.GREENCON };
  const site = EventApp.build({}, { scope });
  const siteId = getCollection("sites").insert(site);
  // Goes through the stored site's `mainLayoutId`, which proves that the reference and the
  // separately stored layout match.
  const layout = widgets.findOne(getCollection("sites").findOne(siteId)?.mainLayoutId);
  expect(layout).toMatchObject({ widgetType: "Layouts", siteId, communityId });

  const { Content, Group, Hero, Tabs } = defaults;
  // Overriding `children` at two levels fixes the tree: the content holds one group, and that
  // group holds a hero and tabs.
  const group = defineFactory(Group).option("children", [Hero, Tabs]);
  const content = defineFactory(Content).option("children", [group]);
  const page = defineFactory(Page).option("content", content).build({ name: "Home" }, { scope });
  // The factory does not set `siteId` on the page itself, so it is added on insertion.
  const pageId = getCollection("pages").insert({ ...page, siteId });
  expect(getCollection("pages").findOne(pageId)).toMatchObject({ name: "Home", isSample: true });
  const stored = widgets.find({ pageId, communityId }).fetch();
  // Both lists are sorted because the order of storage does not matter, but duplicates count:
  // exactly three plain groups must be there.
  expect(stored.map(({ widgetType }) => widgetType).sort()).toEqual(
    ["Group", "Group", "Group", "GroupContent", "Hero", "Tabs"].sort(),
  );
  // Checks both directions of the link: a child listed by its parent must name that same parent.
  for (const widget of stored)
    for (const child of widget.getChildren()) expect(child.parentId).toBe(widget._id);
  const hero = stored.find(({ widgetType }) => widgetType === WIDGETS.HERO);
  const image = getCollection("images").findOne({ widgetConfigId: hero?._id });
  expect(image).toMatchObject({ communityId, isFromWidget: true, isSample: true });
  // The theme was given only to the page's scope, so this address shows that it was handed down to
  // the picture in the hero.
  expect(image?.url).toMatch(/greencon\/bg\.jpg$/);
});

const KINDS_OF_PHOTOS: readonly string[] = [WIDGETS.PHOTO_CAROUSEL, WIDGETS.PHOTO_FLAT];

test("a new widget of each type has the texts and pictures that its factory gives it", () => {
  const factories = new Map<string, Factory>(Object.entries(defaults));
  const images = getCollection("images");
  // The two kinds of photo widgets are left out of this comparison.
  for (const widgetType of valuesOf(WIDGETS).filter((type) => !KINDS_OF_PHOTOS.includes(type))) {
    const id = widgets.insert({ communityId, widgetType });
    // Built a second time only to know the expected values. A type without a factory gives an
    // empty object, so just its community and type are checked.
    const built = factories.get(widgetType)?.build({}, { scope: { communityId } }) ?? {};
    const [stored] = widgets.table.find({ selector: { _id: id } });
    expect(stored).toMatchObject({ communityId, widgetType });
    for (const [field, value] of Object.entries(built)) {
      // Fields whose names end in "id", in upper or lower case, are skipped, since two builds draw
      // different random ids.
      if (typeof value === "string" && !/id$/i.test(field)) expect(stored).toMatchObject({ [field]: value });
      // A nested object with a `mimetype` is a picture. The stored widget refers to it by the
      // field's name plus "Id", so `image` is looked up through `imageId`.
      if (isFields(value) && "mimetype" in value)
        expect(images.findOne(String(stored?.[`${field}Id`]))).toMatchObject({ widgetConfigId: id });
    }
  }
});

test("the sample pictures of each theme are there", () => {
  // The added undefined covers building without a theme.
  for (const theme of [...valuesOf(THEMES), undefined])
    for (const [name, factory] of Object.entries(images))
      for (const gender of ["male", "female"]) {
        const { url } = factory.build({}, { scope: { communityId, theme }, gender });
        // Name, theme and address stand in the comparison so that a failure shows which picture is
        // missing. The path is relative, so the tests must run in the folder that holds `public`.
        expect([name, theme, url, existsSync(`public${String(url)}`)]).toEqual([name, theme, url, true]);
        // `Image` draws from whatever theme, so its address proves nothing. For the others, a
        // theme written "A_B" is expected as "ab" in the address.
        if (theme && name !== "Image") expect(url).toContain(theme.replace("_", "").toLowerCase());
      }
});

test("trees may come without ids, and in no other mode than the two that there are", () => {
  const { Tabs } = defaults;
  // `all` drops nested objects without an `_id` and keeps the root in any case, so only the root
  // should be left here, and it must have no id either.
  const [root, ...others] = all(Tabs.build({}, { scope: { communityId, tree: true } }));
  expect([root, ...others].filter((each) => each && "_id" in each)).toEqual([]);
  const scope = { mode: "draw" };
  // The mode is checked when a nested document is built, so the root's own build throws.
  expect(() => Tabs.build({}, { scope })).toThrow('not "draw"');
  // Two builds of the same blueprint must not share a single id, or inserting both would clash.
  const one = all(Blueprints["IconList"]?.build({}, { count: 3 }));
  const other = all(Blueprints["IconList"]?.build({}, { count: 3 }));
  const ids = [...one, ...other].map(({ _id }) => _id);
  expect(new Set(ids).size).toBe(ids.length);
  // Three columns are each 100 / 3 wide, written "33.33%". Finding exactly three also proves that
  // the blueprint exists, as a missing one would give empty lists.
  expect(one.filter(({ styles }) => isFields(styles) && styles["widgetWidth"] === "33.33%")).toHaveLength(3);
});

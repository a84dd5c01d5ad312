/*
 * Tests the schemas of widgets and of their styles. The middle tests use a schema by itself: a
 * document or modifier goes through `clean`, which fills in, converts and drops fields, and mostly
 * on to `errors`, which must find nothing or the fault that is named. The first test compares the
 * exported schemas with the list of widget types, and the last one attaches them all to
 * collections and inserts a nested tree.
 */
import { SchemaCollection } from "korvessa-schema/schema-collection";
import { styleSettingsSamples, widgetConfigsSamples } from "korvessa-schema/models/samples/widgets";
import * as styleSettings from "korvessa-schema/models/style-settings";
import * as widgetConfigs from "korvessa-schema/models/widget-configs";
import type { Schema } from "korvessa-platform/schema/schema";
import { testStore } from "korvessa-platform/store/testing";
import { valuesOf } from "korvessa-utilities/constants/table";
import WIDGETS from "korvessa-utilities/constants/widgets";
import { pick } from "korvessa-vendor/lodash";
import { expect, test } from "vitest";

const ID = "aaaaaaaaaaaaaaaaa";
/**
 * What each widget must have, so that the rows below need to give only what they are about.
 */
const common = { widgetType: "Any", communityId: ID };

// A new widget type needs an export under its own name and a style under that name plus `Widget`,
// as `Hero` and `HeroWidget`. The two photo kinds need no style of their own, and `Global` belongs
// to no widget.
test("every widget type and photo kind has its schema, and every type its style", () => {
  const types = valuesOf<string>(WIDGETS);
  expect(Object.keys(widgetConfigs).toSorted()).toEqual(types.toSorted());
  const kinds: readonly string[] = [WIDGETS.PHOTO_FLAT, WIDGETS.PHOTO_CAROUSEL];
  const styled = types.filter((type) => !kinds.includes(type)).map((type) => `${type}Widget`);
  expect(Object.keys(styleSettings).toSorted()).toEqual([...styled, "Global"].toSorted());
});

test("what is typical for a type is accepted as it is cleaned", () => {
  const samples = [...Object.entries(widgetConfigsSamples), ...Object.entries(styleSettingsSamples)];
  // Gathers the refused samples instead of stopping at the first, so that a failure shows them
  // all. Note that `clean` is told of a modifier by `isModifier`, but `errors` by `modifier`.
  const refused = samples.filter(([, { schema, document, modifier }]) => {
    const cleaned = schema.clean(document, { write: "insert" });
    const changes = schema.clean(modifier, { write: "update", isModifier: true });
    return (
      schema.errors(cleaned, { write: "insert" }).length > 0 ||
      schema.errors(changes, { write: "update", modifier: true }).length > 0
    );
  });
  expect(refused).toEqual([]);
});

/**
 * An item stored without an `_id` is given one of 17 word characters. The fields are spread last,
 * so a given `_id` takes the pattern's place and must be kept as it was.
 */
const itemWith = (fields: object): unknown =>
  expect.objectContaining({ _id: expect.stringMatching(/^\w{17}$/), ...fields });
const option = { key: "LARGE", name: "Sponsors" };

// Rows hold a name, a schema, what is given and what must be stored; undefined means that the
// field must be gone. So `forumId` stays only with the mode `linked`, which is not the default,
// and `groupSortOptions` only with `BY_TYPE`. The short form `name:1` becomes the field `name`
// with the order 1.
test.each<[string, Schema<object>, object, object]>([
  ["Group", widgetConfigs.Group, {}, { stackColumns: true, contentCount: 0, _mode: "default" }],
  [
    "GroupHeader",
    widgetConfigs.GroupHeader,
    { parentId: ID, name: "header" },
    { name: "header", parentId: undefined },
  ],
  [
    "MessagesList",
    widgetConfigs.MessagesList,
    { forumId: ID },
    { forumMode: "unlinked", forumId: undefined },
  ],
  ["MessagesList", widgetConfigs.MessagesList, { forumMode: "linked", forumId: ID }, { forumId: ID }],
  [
    "MessagesList",
    widgetConfigs.MessagesList,
    { _sortBy: "name:1" },
    { sortBy: [{ field: "name", order: 1 }], _sortBy: undefined },
  ],
  [
    "OrganizationsList",
    widgetConfigs.OrganizationsList,
    { groupSortOptions: [option] },
    { groupSortOptions: undefined },
  ],
  [
    "OrganizationsList",
    widgetConfigs.OrganizationsList,
    { groupSortType: "BY_TYPE", groupSortOptions: [option] },
    { groupSortOptions: [option] },
  ],
  [
    "DocumentsGallery",
    widgetConfigs.DocumentsGallery,
    { items: [{}, { _id: ID, url: "/a.pdf" }] },
    {
      items: [
        itemWith({ ctaType: "none", ctaText: "Download File", iconSize: "fa-1x" }),
        itemWith({ _id: ID, url: "/a.pdf" }),
      ],
    },
  ],
  [
    "GenericList",
    widgetConfigs.GenericList,
    { items: [{}] },
    { items: [itemWith({ ctaType: "btn", ctaText: "Call to action" })] },
  ],
  [
    "PeopleGallery",
    widgetConfigs.PeopleGallery,
    {},
    { displayAttributeKeys: ["firstName", "lastName", "title"] },
  ],
  [
    "Feature",
    widgetConfigs.Feature,
    { image: { _id: ID, url: "/a.png" } },
    { imageId: ID, image: undefined },
  ],
])("%s %# is stored with what belongs to it", (_type, schema, given, stored) => {
  const cleaned = schema.clean({ ...common, ...given }, { write: "insert" });
  // Compares only the fields that the row names, since cleaning also fills in other defaults.
  expect(pick(cleaned, Object.keys(stored))).toEqual(stored);
  expect(schema.errors(cleaned, { write: "insert" })).toEqual([]);
});

// On insert an unused setting is simply left out. In an update that would leave the old value in
// the store, so `clean` has to write an empty one over it: null for the single id, an empty list
// for the options.
test("an update that puts a stored setting out of use empties it", () => {
  const update = { write: "update", isModifier: true } as const;
  const unlinked = { forumMode: "unlinked", forumId: ID };
  expect(widgetConfigs.MessagesList.clean({ $set: unlinked }, update)).toEqual({
    $set: { ...unlinked, forumId: null },
  });
  const ungrouped = { groupSortType: "ALPHABETICALLY", groupSortOptions: [option] };
  expect(widgetConfigs.OrganizationsList.clean({ $set: ungrouped }, update)).toEqual({
    $set: { ...ungrouped, groupSortOptions: [] },
  });
});

// Rows end with the path of the faulty field and the kind of error. Limits are probed just past
// the edge, as with 33 characters for `viewType`, and the allowed `graphicType` differs by widget:
// one refuses `icon`, another `image`.
test.each<[string, Schema<object>, object, string, string]>([
  ["Hero", widgetConfigs.Hero, {}, "headline", "required"],
  ["Photo", widgetConfigs.Photo, {}, "photoType", "required"],
  ["Text", widgetConfigs.Text, { onlyForDevice: "watch" }, "onlyForDevice", "notAllowed"],
  ["Group", widgetConfigs.Group, { _mode: "secret" }, "_mode", "notAllowed"],
  ["Contact", widgetConfigs.Contact, { venueName: "It" }, "venueName", "minString"],
  ["Contact", widgetConfigs.Contact, { venueLocation: { lat: 1 } }, "venueLocation.lng", "required"],
  [
    "HtmlColumns",
    widgetConfigs.HtmlColumns,
    { columns: [{ body: "a" }, {}] },
    "columns.1.header",
    "required",
  ],
  ["PageHeader", widgetConfigs.PageHeader, { size: "huge" }, "size", "notAllowed"],
  [
    "BannerAd",
    widgetConfigs.BannerAd,
    { items: [{ graphicType: "icon" }] },
    "items.0.graphicType",
    "notAllowed",
  ],
  [
    "DocumentsGallery",
    widgetConfigs.DocumentsGallery,
    { items: [{ graphicType: "image" }] },
    "items.0.graphicType",
    "notAllowed",
  ],
  [
    "DocumentsGallery",
    widgetConfigs.DocumentsGallery,
    { items: [{ url: "javascript:alert(1)//x" }] },
    "items.0.url",
    "regEx",
  ],
  ["EventPicker", widgetConfigs.EventPicker, { viewType: "x".repeat(33) }, "viewType", "maxString"],
])("%s %# refuses what is wrong", (_type, schema, wrong, name, error) => {
  const errors = schema.errors(schema.clean({ ...common, ...wrong }, { write: "insert" }));
  // Other errors may stand beside the expected one.
  expect(errors).toContainEqual(expect.objectContaining({ name, type: error }));
});

/**
 * `separatorHeight` is a property that only some widgets have; `kept` is what remains of these
 * styles for the others.
 */
const styles = { backgroundColor: "transparent", separatorHeight: "5px" };
const kept = { backgroundColor: "transparent" };
const theme = { colors: { primary: "#fff" } };

// All rows are given the same styles, phone styles and theme. Only `Global` keeps the theme, the
// scanner loses `mobileStyles`, and campaign details lose even `styles`, as none of its properties
// is left.
test.each<[string, Schema<object>, object]>([
  ["Global", styleSettings.Global, { styles: kept, mobileStyles: kept, theme }],
  ["SeparatorWidget", styleSettings.SeparatorWidget, { styles, mobileStyles: styles }],
  ["ScannerWidget", styleSettings.ScannerWidget, { styles: kept }],
  ["CampaignDetailsWidget", styleSettings.CampaignDetailsWidget, {}],
])("the style setting %s keeps only what its kind of widget can wear", (type, schema, expected) => {
  const given = { type, communityId: ID, styles, mobileStyles: styles, theme };
  expect(schema.clean(given, { write: "insert" })).toEqual({ type, communityId: ID, ...expected });
  // This document is not cleaned first, so campaign details must refuse the property itself, the
  // others its value. That is why only the name is compared, and there must be exactly one error.
  const wrong = schema.errors({ type, communityId: ID, styles: { backgroundColor: "loud" } });
  expect(wrong).toMatchObject([{ name: "styles.backgroundColor" }]);
});

test("a page's tree is stored as widgets that know their parents, each with its style", () => {
  testStore();
  const widgets = new SchemaCollection("widgetConfigs");
  const styles = new SchemaCollection("styleSettings");
  // Tells the widgets' collection where nested records go: styles to their own collection, parents
  // and children back into this one.
  const associations = { styleSetting: styles, parent: widgets, children: widgets };
  // One collection holds documents of many shapes; the selector picks the schema by the document's
  // type.
  for (const [type, schema] of Object.entries(styleSettings))
    styles.attachSchema(schema, { selector: { type } });
  for (const [widgetType, schema] of Object.entries(widgetConfigs))
    widgets.attachSchema(schema, { selector: { widgetType }, associations });

  const hero = {
    widgetType: "Hero",
    communityId: ID,
    headline: "Welcome",
    styleSetting: { type: "HeroWidget", communityId: ID, styles: { minHeight: "300px" } },
  };
  const group = { widgetType: "Group", communityId: ID, children: [hero] };
  // A single insert stores three widgets and one style, and returns the id of the outermost
  // widget.
  const root = widgets.insert({ widgetType: "GroupContent", communityId: ID, children: [group] });
  const all = widgets.table.find({ selector: {} });
  // The ids are made during the insert, so the expectations take them from the result itself.
  // Parents come before their children, and the link is kept on both sides, as `childrenIds` and
  // `parentId`. The default `ctaText` shows that the schema for `Hero` was applied to the nested
  // widget.
  expect(all).toMatchObject([
    { _id: root, widgetType: "GroupContent", childrenIds: [all[1]?._id] },
    { widgetType: "Group", parentId: root, childrenIds: [all[2]?._id] },
    { widgetType: "Hero", parentId: all[1]?._id, ctaText: "Call to Action" },
  ]);
  // Only the hero was given a style, so there is just one, and the widget holds its id.
  expect(styles.table.find({ selector: {} })).toMatchObject([
    { _id: all[2]?.["styleSettingId"], styles: { minHeight: "300px" } },
  ]);
});

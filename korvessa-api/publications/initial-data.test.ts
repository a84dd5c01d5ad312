/*
 * Subscribes to the initial data as a visitor and as a member, and checks both what arrives and
 * what must stay away. The records stored at the top form a small event: a page, a widget on it
 * and a picture in that widget, beside records that should not be sent. Later tests follow changes
 * on an open connection and the step from visitor to member on it. Several checks search all
 * messages received, because a text that was sent and then removed has still been sent.
 */
import { afterAll, expect, test, vi } from "vitest";
import "korvessa-api/publications/initial-data";
import "korvessa-api/utils/publications/changes";
import { TestEvent } from "korvessa-api/utils/testing/event";
import Permissions from "korvessa-collections/collections/permissions/permissions";
import { RolesCollection } from "korvessa-collections/collections/permissions/roles";
import { createLoginToken } from "korvessa-platform/accounts/login-tokens";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import {
  CRUD,
  GROUPS,
  SOURCE_ROLES,
  TARGET_ROLES,
  WIDGET_MODES,
} from "korvessa-utilities/constants/permissions";
import WIDGETS from "korvessa-utilities/constants/widgets";
import { get } from "korvessa-vendor/lodash";

const event = await TestEvent.start();
afterAll(() => event.stop());
const { communityId, elsewhere, people } = event;
const C = COLLECTIONS_NAMES;

const picture = event.store(C.IMAGES, { communityId, url: "https://files.example/a" });
// In the event, but no widget refers to it, so it must not arrive.
event.store(C.IMAGES, { communityId, url: "https://files.example/nobody-shows-it" });
const page = event.store(C.PAGES, { communityId, name: "Home" });
event.store(C.PAGES, { ...elsewhere, name: "Another event's" });
const items = [{ imageId: picture }];
/**
 * The picture is reached through the widget's items, which is why emptying them later takes it
 * away.
 */
const widget = event.store(C.WIDGET_CONFIGS, { communityId, pageId: page, widgetType: "BannerAd", items });
// The access code is stored in the event's own record, which visitors do get, so it has to be left
// out field by field.
event.change(C.COMMUNITIES, communityId, { name: "Fair", signUpAccessCode: "SECRET" });

test("a visitor gets what the event's pages are made of, and nothing that they do not show", async () => {
  const client = await event.connect();
  await client.subscribe("extraInitialData", {});
  const idsOf = (name: string) => Object.keys(client.documents(name));
  // The expected lists hold one id each, so the other event's page or the unused picture would
  // make this fail. A visitor has no user record.
  expect([C.COMMUNITIES, C.SITES, C.PAGES, C.WIDGET_CONFIGS, C.IMAGES, C.USERS].map(idsOf)).toEqual([
    [communityId],
    [event.siteId],
    [page],
    [widget],
    [picture],
    [],
  ]);
  expect(client.documents(C.COMMUNITIES)[communityId]).toMatchObject({ name: "Fair" });
  expect(JSON.stringify(client.messages)).not.toContain("SECRET");

  // The subscription stays open: a picture that is no longer shown and a removed page both leave
  // the client.
  event.change(C.WIDGET_CONFIGS, widget, { items: [] });
  event.change(C.PAGES, page, { removedAt: new Date() });
  await vi.waitFor(() => expect([idsOf(C.IMAGES), idsOf(C.PAGES)]).toEqual([[], []]));
});

test("a member gets themselves as well", async () => {
  const { userId, personId, profileId } = people.member;
  const client = await event.connect("member");
  await client.subscribe("extraInitialData", {});
  const own = [C.USERS, C.PEOPLE, C.PEOPLE_PROFILES].map((name) => Object.keys(client.documents(name)));
  // Exactly one record in each collection: other people are not part of the initial data.
  expect(own).toEqual([[userId], [personId], [profileId]]);
});

test("what is written on closed pages, and in closed rows of others, reaches those who may open them", async () => {
  const { ANONYMOUS, ATTENDEE } = SOURCE_ROLES;
  const { PAGE, PAGE_PRIVATE, WIDGET_PRIVATE } = TARGET_ROLES;
  const role = (name: string) => RolesCollection.findOrCreate({ communityId, name });
  // Visitors and attendees alike may read ordinary pages, so what is missing below is missing
  // because of the closed page or row.
  for (const source of [ANONYMOUS, ATTENDEE])
    Permissions.createWithRoles({ communityId, source, can: [CRUD.READ], target: PAGE });
  event.allow({ can: CRUD.READ, target: PAGE_PRIVATE });
  event.allow({ can: CRUD.READ, target: WIDGET_PRIVATE, group: GROUPS.WIDGETS });
  const open = event.store(C.PAGES, { communityId, rolesIds: [role(PAGE)], html: "open" });
  const closed = event.store(C.PAGES, { communityId, rolesIds: [role(PAGE_PRIVATE)], html: "SECRET" });
  const guarded = { widgetType: WIDGETS.GROUP_COLUMNS, _mode: WIDGET_MODES.PRIVATE };
  const row = event.store(C.WIDGET_CONFIGS, { communityId, ...guarded, rolesIds: [role(WIDGET_PRIVATE)] });
  // The place is spread last, so it can also replace the secret value, as the greeting does.
  const text = (place: object) =>
    event.store(C.WIDGET_CONFIGS, { communityId, widgetType: WIDGETS.TEXT, value: "SECRET", ...place });
  // The first text is hidden by its closed page. The second is on the open page, but inside a
  // closed row, so the page alone cannot decide.
  const texts = [text({ pageId: closed }), text({ pageId: open, parentId: row })];
  event.change(C.WIDGET_CONFIGS, row, { childrenIds: texts });
  const greeting = text({ pageId: open, value: "open" });

  const client = await event.connect();
  // Changes are followed as well as the initial data, because a secret could leave by either way.
  await client.subscribe("changes", { namespace: communityId });
  await client.subscribe("extraInitialData", {});
  // The order is open page, closed page, greeting, text on the closed page, text in the closed
  // row. What the client lacks is undefined.
  const seen = () => [
    ...[open, closed].map((id) => get(client.documents(C.PAGES)[id], "html")),
    ...[greeting, ...texts].map((id) => get(client.documents(C.WIDGET_CONFIGS)[id], "value")),
  ];
  getCollection(C.PAGES).update(closed, { $set: { html: "SECRET, changed" } });
  for (const id of texts) getCollection(C.WIDGET_CONFIGS).update(id, { $set: { value: "SECRET, changed" } });
  // The greeting changes last and may be seen, so its arrival shows that changes do get through to
  // the visitor.
  getCollection(C.WIDGET_CONFIGS).update(greeting, { $set: { value: "open now" } });
  await vi.waitFor(() => expect(seen()).toEqual(["open", undefined, "open now", undefined, undefined]));
  // Lets what is still under way arrive before the messages are searched.
  await client.settle();
  expect(JSON.stringify(client.messages)).not.toContain("SECRET");

  // Signs in on the same connection without subscribing again, so the open subscriptions have to
  // bring what the member may now read.
  await client.call("login", { resume: createLoginToken(people.member.userId).token });
  const changed = "SECRET, changed";
  // Not repeated until it holds: the newly readable texts must be there, in their changed form,
  // once the login has returned.
  expect(seen()).toEqual(["open", changed, "open now", changed, changed]);
});

test("the client hears when there is no such event", async () => {
  const client = await event.connect();
  // An id that belongs to no event gives an error of its own, rather than an empty set of data.
  const { error } = await client.subscribe("extraInitialData", { communityId: "nowhereNowhere234" });
  expect(error).toMatchObject({ error: "scope-not-found" });
});

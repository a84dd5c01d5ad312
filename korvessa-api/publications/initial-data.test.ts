import { afterAll, expect, test, vi } from "vitest";
import "korvessa-api/publications/initial-data";
import { TestEvent } from "korvessa-api/utils/testing/event";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const event = await TestEvent.start();
afterAll(() => event.stop());
const { communityId, elsewhere, people } = event;
const C = COLLECTIONS_NAMES;

const picture = event.store(C.IMAGES, { communityId, url: "https://files.example/a" });
event.store(C.IMAGES, { communityId, url: "https://files.example/nobody-shows-it" });
const page = event.store(C.PAGES, { communityId, name: "Home" });
event.store(C.PAGES, { ...elsewhere, name: "Another event's" });
const items = [{ imageId: picture }];
const widget = event.store(C.WIDGET_CONFIGS, { communityId, pageId: page, widgetType: "BannerAd", items });
event.change(C.COMMUNITIES, communityId, { name: "Fair", signUpAccessCode: "SECRET" });

test("a visitor gets what the event's pages are made of, and nothing that they do not show", async () => {
  const client = await event.connect();
  await client.subscribe("extraInitialData", {});
  const idsOf = (name: string) => Object.keys(client.documents(name));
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

  event.change(C.WIDGET_CONFIGS, widget, { items: [] });
  event.change(C.PAGES, page, { removedAt: new Date() });
  await vi.waitFor(() => expect([idsOf(C.IMAGES), idsOf(C.PAGES)]).toEqual([[], []]));
});

test("a member gets themselves as well", async () => {
  const { userId, personId, profileId } = people.member;
  const client = await event.connect("member");
  await client.subscribe("extraInitialData", {});
  const own = [C.USERS, C.PEOPLE, C.PEOPLE_PROFILES].map((name) => Object.keys(client.documents(name)));
  expect(own).toEqual([[userId], [personId], [profileId]]);
});

test("the client hears when there is no such event", async () => {
  const client = await event.connect();
  const { error } = await client.subscribe("extraInitialData", { communityId: "nowhereNowhere234" });
  expect(error).toMatchObject({ error: "scope-not-found" });
});

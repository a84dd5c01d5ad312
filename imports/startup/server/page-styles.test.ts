/*
 * Checks what is sent for an address ahead of the page's scripts. The first test builds a whole
 * event and follows one address through the cache, a changed style, a changed term and lost
 * permissions. The second draws banners from hand-made widgets, without styles or a community.
 */
import "korvessa-collections/collections";
import "korvessa-communication/server/setup/communication";
import { drawFirstSight } from "imports/startup/server/first-sight";
import { findPageStyles } from "imports/startup/server/page-styles";
import { getCollection } from "korvessa-platform/collection/registry";
import { testStore } from "korvessa-platform/store/testing";
import { createPages } from "korvessa-collections/templates/defaults/create-pages";
import { expect, test, vi } from "vitest";

const PHONE = "Mozilla/5.0 (iPhone; CPU iPhone OS 17_2 like Mac OS X) AppleWebKit/605.1.15 Mobile/15E148";

test("an address begins with the sheets of its widgets as they are now, for the reader's device", async () => {
  testStore();
  for (const method of ["log", "warn"] as const) vi.spyOn(console, method).mockReturnValue(undefined);
  const accountId = getCollection("accounts").insert({ companyName: "Acme" });
  const communityId = getCollection("communities").insert({ accountId, name: "Fair", theme: "FUTURE_TECH" });
  await createPages(getCollection("communities").findOne(communityId) ?? expect.fail());
  const pages = getCollection("pages").table.find({ selector: { communityId } });
  const find = (path: string, userAgent = "") =>
    findPageStyles({ communityId, siteId: undefined, path, userAgent, pages }) ?? expect.fail();

  const first = find("/organizations/some");
  expect(first.markup).toContain("SSR_JSS_CLASS_NAMES = {");
  // Both addresses belong to the same page, so the very same object must come out of the cache,
  // not merely an equal one.
  expect(find("/organizations/other")).toBe(first);
  // Phones have an entry of their own, as the sheets are computed for the device.
  expect(find("/organizations/some", PHONE).markup).not.toBe(first.markup);
  // An address without a page still gets the sheets of the layout, but none for any content.
  expect(find("/nowhere").markup.length).toBeLessThan(first.markup.length);

  const isPainted = () => find("/organizations/some").markup.includes("#123456");
  expect(isPainted()).toBe(false);
  const theme = { colors: { backgroundColor: "#123456" } };
  getCollection("styleSettings").insert({ communityId, type: "Global", theme });
  // The cached sheets may be dropped a little after the insert, so the question is repeated until
  // the new colour shows.
  await vi.waitFor(() => expect(isPainted()).toBe(true));

  // The form speaks the event's own words.
  getCollection("terms").insert({ communityId, key: "sign.in", customTerm: "Log <in>" });
  await vi.waitFor(() => expect(find("/login").sight).toContain("<span>Log &lt;in&gt;</span>"));

  // Nothing is seen of a page that is not for visitors.
  const isFormSeen = () => find("/login").sight !== "";
  // The first answer has to be taken before the permissions go, as the same question is asked
  // again afterwards.
  const seen = [isFormSeen()];
  // The list of pages was read at the start and still holds the login page, so only the separate
  // check for visitors can empty its sight.
  getCollection("permissions").table.remove({ communityId });
  expect([...seen, isFormSeen()]).toEqual([true, false]);
});

test("a page that begins with a banner shows it before any script has run", () => {
  testStore();
  const configs = getCollection("widgetConfigs");
  const [root, group, hero] = ["rootWidget23456789", "groupWidget2345678", "heroWidget23456789"];
  const add = (_id: string, document: object) => configs.table.insert({ _id, ...document });
  // The root holds the group and the group holds the banner, so the ids drawn below run from the
  // outside inwards.
  add(root, { widgetType: "GroupContent", childrenIds: [group] });
  add(group, { widgetType: "Group", childrenIds: [hero] });
  const backgroundImageId = "harbourPicture234";
  getCollection("images").table.insert({ _id: backgroundImageId, url: "/harbour.jpg" });
  add(hero, { widgetType: "Hero", layout: "m-fit", headline: "Fish & <b>chips</b>", backgroundImageId });
  const classesOf = () => ({ title: "s-title-1" });
  const place = { community: undefined, systemPageType: undefined, classesOf, isMobile: false };
  // Draws with a heading colour of choice: none and the dark #123 do without the dark ground, the
  // white #fff asks for it.
  const draw = (ids: readonly string[], headingColor?: string) =>
    drawFirstSight(ids, { ...place, headingColorOf: () => headingColor });
  // Words of the page's own colour need no ground other than the page's while the picture loads.
  expect([undefined, "#123", "#fff"].map((color) => draw([hero], color).includes("on-dark"))).toEqual([
    false,
    false,
    true,
  ]);
  expect(draw([root, group, hero])).toContain(
    '<h1 class="s-title-1">Fish &amp; &lt;b&gt;chips&lt;/b&gt;</h1>',
  );
  // Groups that merely wrap the banner do not count as content before it, but a text does. With
  // one ahead of the banner nothing is drawn.
  add("textWidget23456789", { widgetType: "Text" });
  expect(draw([root, group, "textWidget23456789", hero])).toBe("");
});

/*
 * Checks which files a client is told to keep offline, and how their addresses are prepared for
 * caching. The first test fills one event with a theme, a font, maps and a QR code, then asks as
 * visitor and as member; its steps depend on the order in which the event is changed. The second
 * feeds the transforming helper directly.
 */
import { afterAll, expect, test } from "vitest";
import { transformResourcesForCaching } from "korvessa-api/api/offline/methods/helpers";
import "korvessa-api/api/offline/methods/resources";
import { TestEvent } from "korvessa-api/utils/testing/event";
import { isFields } from "korvessa-platform/ejson";
import { isFilepickerUrl } from "korvessa-utilities/common/offline";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { THEMES } from "korvessa-utilities/constants/themes";

const event = await TestEvent.start();
afterAll(() => event.stop());

const { COMMUNITIES, IMAGES, MAPS, USERS } = COLLECTIONS_NAMES;
const { communityId, elsewhere } = event;
const [plan, font, code] = [
  "https://maps.example/plan.png",
  "https://fonts.example/own.woff2",
  "/qr-codes/1",
];

test("phones hear which files their event needs, and everybody of their own code", async () => {
  event.change(COMMUNITIES, communityId, { theme: THEMES.BLUE_ROCK, customFont: { url: font } });
  event.store(MAPS, { communityId, overlayImageId: event.store(IMAGES, { communityId, url: plan }) });
  // A map without an overlay must add no entry; the exact length below would show one.
  event.store(MAPS, { communityId });
  event.change(USERS, event.people.member.userId, { qrCodeUrl: code });
  // Falls back to the raw result when there is no list, so a failing expectation shows what came
  // instead.
  const urls = async (client: Awaited<ReturnType<typeof event.connect>>) => {
    const { result } = await client.call("offline/resources", { communityId });
    const resources: unknown = isFields(result) && result["resources"];
    return Array.isArray(resources) ? resources.map((resource) => textOf(resource, "url")) : result;
  };
  // Until the event is opened to all, a visitor can't read its maps, and the plan is missing.
  expect(await urls(await event.connect())).not.toContain(plan);
  event.openToAll();
  const forVisitors = await urls(await event.connect());
  expect(forVisitors).toHaveLength(2 + 6 + 1 + 2);
  expect(forVisitors).toEqual(
    expect.arrayContaining([expect.stringMatching(/bluerock\/bg.jpg$/), plan, font]),
  );
  // The member gets the visitors' list in the same order with the code at its end, because the
  // method puts the user's QR code last.
  expect(await urls(await event.connect("member"))).toEqual([forVisitors, code].flat());

  event.change(COMMUNITIES, elsewhere.communityId, { features: [] });
  const client = await event.connect();
  expect(await client.call("offline/resources", elsewhere)).toMatchObject({
    result: { skipType: "NO_FEATURE" },
  });
});

test("only the file service is told by the address how long to keep a file", () => {
  const picture = "https://cdn.filestackcontent.com/abc";
  expect(isFilepickerUrl(picture)).toBe(true);
  const [own, other] = transformResourcesForCaching({ resources: [{ url: picture }, { url: plan }] });
  // The file service gets the lifetime within its address and no header. Other files keep their
  // address and carry max-age, which counts seconds: about 365 days.
  expect(own).toMatchObject({ originalUrl: picture, url: expect.stringContaining("31556926"), headers: {} });
  expect(other).toEqual({ url: plan, originalUrl: plan, headers: { "Cache-Control": "max-age=31556926" } });
});

/*
 * Sends messages and asks about a phone through the real client, over HTTP, against the local
 * server that `startPushService` opens. The tests look at both ends: what the client answers, and
 * what the server has kept in `service.messages`. They share that one server and its list.
 */
import { oneSignal } from "korvessa-communication/server/services/onesignal";
import { APP, startPushService } from "korvessa-communication/server/services/testing/push-service";
import { settings } from "korvessa-platform/settings";
import { afterAll, expect, test } from "vitest";

const service = await startPushService();
afterAll(service.stop);
// The client works out its address at each request, so this may follow the import but must precede
// the first call.
Object.assign(settings.public, { addresses: { pushService: service.address } });

const scope = { accountId: "account", communityId: "event", siteId: "site" };
const message = {
  app: APP,
  playerIds: ["phone", "gone"],
  subject: "News",
  content: "The doors are open",
  url: "https://fair.example/news",
  scope,
  key: "log 1",
};

test("a message reaches phones once, with the page that it opens", async () => {
  // The second send starts after the first has ended. Both have the key "log 1", hence the same
  // `external_id` and answer.
  expect([await oneSignal.send(message), await oneSignal.send(message)]).toEqual(["message 1", "message 1"]);
  // An array must match in length too, so a second stored message would fail here.
  expect(service.messages).toMatchObject([
    {
      include_player_ids: ["phone", "gone"],
      headings: { en: "News" },
      contents: { en: "The doors are open" },
      data: { route: "https://fair.example/news", scope },
      external_id: expect.stringMatching(/^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-8[\da-f]{3}-[\da-f]{12}$/),
    },
  ]);
  expect(await oneSignal.send({ ...message, playerIds: ["gone"], key: "log 2" })).toBeUndefined();
});

test("the service describes a phone, and refuses a stranger without that their key is told", async () => {
  expect(await oneSignal.describeDevice(APP, "phone")).toEqual({
    deviceOS: "17.1",
    deviceType: "iOS",
    deviceModel: "iPhone14,5",
    sessionCount: "3",
  });
  const refused = oneSignal.describeDevice({ ...APP, apiKey: "guessed" }, "phone");
  await expect(refused).rejects.toThrow(/401(?!.*guessed)/);
});

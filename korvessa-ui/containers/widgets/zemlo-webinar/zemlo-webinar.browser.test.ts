/*
 * Drives a browser through one meeting's life: signing in, taking a seat, waiting, joining by
 * link, joining inside the page, and the end. A test video service and a small web server for its
 * browser client run beside the site, which learns both addresses from a settings file written
 * before it starts. The test moves the meeting in time by rewriting its start in the store, and
 * expects the open page to follow. What is started at the top is shared and closed after the
 * tests.
 */
import { once } from "node:events";
import { writeFileSync } from "node:fs";
import { createServer } from "node:http";
import { join } from "node:path";
import "korvessa-collections/collections";
import { getCollection } from "korvessa-platform/collection/registry";
import { testFolder, testStore } from "korvessa-platform/store/testing";
import { freePort, openBrowser, startSite } from "korvessa-platform/web/testing";
import { KEYS, startVideoService } from "korvessa-utilities/lib/zoom/testing/service";
import { afterAll, expect, test } from "vitest";

/** The video service's client for browsers, as this installation has one of its own. */
const client = createServer((_request, response) => {
  response.writeHead(200, { "Content-Type": "text/html" }).end("<h1>Everybody waves</h1>");
}).listen(0, "127.0.0.1");
// Port 0 lets the system choose a free port, so the address can be read only once the server
// listens.
await once(client, "listening");
const place = client.address();
/**
 * `address()` may give a string or null as well. As `typeof null` is "object" too, the port is
 * still read with `?.`.
 */
const clientAddress = `http://127.0.0.1:${typeof place === "object" ? place?.port : ""}`;

const service = await startVideoService();
const dataFolder = testFolder();
const settings = join(dataFolder, "settings.json");
writeFileSync(
  settings,
  JSON.stringify({
    apiKeys: { zoom: KEYS },
    public: { korvessaZoomClientURL: clientAddress, addresses: { videoMeetingsApi: service.root } },
  }),
);
const port = await freePort();
const [site, browser] = await Promise.all([startSite({ port, dataFolder, settings }), openBrowser()]);
// Opens the site's own data folder, so that what the test writes through the collections concerns
// the same records.
testStore({ folder: dataFolder });
// The browser closes first, so that no open page is left talking to a site that is stopping.
afterAll(async () => {
  await browser.close();
  await site.stop();
  service.stop();
  client.close();
});

const meetings = getCollection("meetings");
const memberships = getCollection("meetings-memberships");
const MINUTE = 60_000;

test("a visitor of a live meeting takes a seat, joins when the doors open, and finds the recording's place later", async () => {
  const _id = meetings.findOne({ name: /^Rainwell, live/ })?._id ?? "";
  const id = "80000000001";
  // `plan` writes the same id into `externalWebinar`. The list of people begins empty, so its
  // first entry later on is the visitor's seat.
  service.meetings.set(`meetings/${id}`, { id: Number(id), people: [] });
  // Moves the start to `startsIn` milliseconds from now; a negative number lies in the past.
  // `_endsAt` is removed with each move, so that no end from an earlier plan stays behind.
  const plan = (startsIn: number) =>
    meetings.table.update(
      { _id },
      {
        $set: {
          enabledForZEMLO: true,
          meetingZEMLOMode: "GROUP_MEETING",
          externalWebinar: { id, zoomUserId: "hall", licenseCapacity: 300 },
          startsAt: new Date(Date.now() + startsIn),
          duration: 60,
        },
        $unset: { _endsAt: "" },
      },
    );
  plan(60 * MINUTE);
  // An earlier try may have taken the seat.
  memberships.remove({ meetingId: _id });

  const host = `http://harbour-online.localhost:${port}`;
  const page = await browser.newPage();
  await page.goto(`${host}/meetings/virtual/${_id}`);
  await page.getByRole("link", { name: "Sign in to take part" }).click();
  await page.locator("input[type=email], input[name=email]").fill("tomas@example.com");
  await page.locator("input[type=password]").fill("harbour lights");
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: "Take part" }).click();
  await page.getByText("You can join 10 minutes before the start").waitFor();
  await page.getByRole("timer").waitFor();

  // Five minutes ahead is within the ten announced above, so the link has to appear without a
  // reload.
  plan(5 * MINUTE);
  const link = page.getByRole("link", { name: "Join the meeting" });
  await link.waitFor();
  // The link has to be the very address held for this person at the service, not just one that
  // leads to the meeting.
  const seat = service.meetings.get(`meetings/${id}`)?.people[0];
  expect(seat?.["email"]).toBeTruthy();
  expect(await link.getAttribute("href")).toBe(seat?.["join_url"]);

  // The session's own page leads there too, and notes who comes.
  const personId = getCollection("people-profiles").findOne({ firstName: "Tomás" })?.personId;
  await page.goto(`${host}/meetings/${_id}`);
  await page.getByRole("link", { name: "Join the meeting" }).click();
  await expect.poll(() => memberships.findOne({ meetingId: _id, personId })?.checkedInAt).toBeTruthy();
  await page.goBack();

  // Who is known to the service's client for browsers stays on the page.
  memberships.table.update(
    { meetingId: _id, personId },
    { $set: { "externalWebinar.joinUrlWeb": `${clientAddress}/wc/${id}/join` } },
  );
  // With `joinUrlWeb` in the membership, a button takes the place of the link and the client opens
  // in a frame.
  await page.getByRole("button", { name: "Join the meeting" }).click();
  const player = page.frameLocator(".webinar_frame").getByText("Everybody waves");
  await player.waitFor();
  // The player has to come back after a visit to another page, without joining again.
  await page.getByRole("link", { name: "Speakers" }).first().click();
  await page.waitForURL(/speakers/);
  await page.goBack();
  await player.waitFor();
  await page.getByRole("button", { name: "Leave the meeting" }).click();
  await page.getByRole("button", { name: "Join the meeting" }).waitFor();

  // A start two hours ago and a duration of 60 minutes put the end one hour ago.
  plan(-120 * MINUTE);
  await page.getByText("This meeting has ended").waitFor();
});

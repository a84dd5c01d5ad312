/*
 * Follows a link to a live meeting in a real browser, from the page that the entrance serves to
 * the address where it leads. The three visits share one page and run in order: without a session,
 * with one in local storage, then with one in the cookie alone. Each starts from the storage that
 * the steps before it have left.
 */
import "korvessa-api/api/meetings/entrance";
import { TestEvent } from "korvessa-api/utils/testing/event";
import { SESSION_KEY } from "korvessa-platform/accounts/login-session";
import { startSession } from "korvessa-platform/accounts/login-tokens";
import { sessionCookieAt } from "korvessa-platform/accounts/session-cookie";
import { openBrowser } from "korvessa-platform/web/testing";
import { startTestWebServer } from "korvessa-platform/web/testing-server";
import { afterAll, expect, test } from "vitest";

const event = await TestEvent.start();
const host = await startTestWebServer();
const browser = await openBrowser();
afterAll(async () => {
  await browser.close();
  await event.stop();
});

test("who follows a link to a live meeting gets there when they are signed in, else is asked to sign in", async () => {
  const { communityId, people } = event;
  const { personId, userId } = people.member;
  const meetingId = event.store("meetings", { communityId });
  // The way in points back to the test server, so the browser can arrive somewhere without the
  // video service.
  const externalWebinar = { joinUrl: `${host}/health?live` };
  const id = event.store("meetings-memberships", { communityId, meetingId, personId, externalWebinar });

  const page = await browser.newPage();
  await page.goto(`${host}/zoom/join?id=${id}`);
  await page.getByText("Please sign in, then open the link again.").waitFor();
  expect(await page.getByRole("link", { name: "Sign in" }).isVisible()).toBe(true);

  const session = JSON.stringify({ id: userId, token: startSession(userId, null).token });
  await page.evaluate(([key = "", value = ""]) => localStorage.setItem(key, value), [SESSION_KEY, session]);
  await page.reload();
  await page.waitForURL(externalWebinar.joinUrl);

  // The page decodes the cookie's value before it parses it, hence the encoding. Once local
  // storage is cleared, the cookie is its only source.
  const name = sessionCookieAt(new URL(host));
  await page.context().addCookies([{ name, value: encodeURIComponent(session), url: host }]);
  await page.evaluate(() => localStorage.clear());
  await page.goto(`${host}/zoom/join?id=${id}`);
  await page.waitForURL(externalWebinar.joinUrl);
});

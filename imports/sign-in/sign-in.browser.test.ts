/*
 * Drives a real browser through the example event's site to see how sessions begin, survive and
 * end: by links, by cookie, by password and at an outside provider. Each test takes a new browser
 * context and so starts without a session, but all share one server and one store, which they also
 * change directly to set the scene. Since the pages react in their own time, most steps wait for a
 * text or an address to appear. The last test leaves the event set to the provider's sign-in, so
 * tests that need the password form must run before it.
 */
import type { Page } from "playwright-core";
import { afterAll, expect, test } from "vitest";
import { TestProvider } from "imports/sign-in/testing/provider";
import { ACCOUNT_MENU, signIn, visitExampleEvent } from "imports/startup/client/testing/example-event";
import { createLoginToken } from "korvessa-platform/accounts/login-tokens";
import { doubtOwner, keepForOwner } from "korvessa-platform/accounts/owner";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { forcedScope } from "korvessa-utilities/lib/scope/client-scope";

/**
 * Returns after the last click, not when the session has ended, so callers wait for the effect
 * they need.
 */
async function signOut(page: Page): Promise<void> {
  await page.locator(ACCOUNT_MENU).click();
  await page.getByRole("link", { name: "Sign Out" }).click();
  await page.getByRole("button", { name: "Yes, log me out" }).click();
}

const [{ address: site, browser }, provider] = await Promise.all([visitExampleEvent(), TestProvider.start()]);
afterAll(() => provider.stop());

test("a link that signs nobody in leaves a member signed in; another person's link takes their place if they want it", async () => {
  const page = await (await browser.newContext()).newPage();
  await signIn(page, site, "maya@example.com");
  // A token that the server does not know must not cost the member the session they have.
  await page.goto(`${site}/people?authToken=made-up`);
  await page.getByText("This link has expired. You are still signed in.").waitFor();
  await page.locator(ACCOUNT_MENU).getByText("Maya").waitFor();

  const idOf = (address: string) => getCollection("users").findOne({ "emails.address": address })?._id ?? "";
  // A link in a notice opens its event alone, and must not take the place of a session that opens more.
  const session = () => page.evaluate(() => localStorage.getItem("korvessa.session"));
  const before = await session();
  // The link is for the member's own user but confined to this event by its realm.
  const own = createLoginToken(idOf("maya@example.com"), { realm: forcedScope.communityId });
  await page.goto(`${site}/people?authToken=${own.token}`);
  // The address without the query shows that the page has dealt with the token; before that,
  // comparing the sessions would prove nothing.
  await page.waitForURL(`${site}/people`);
  expect(await session()).toBe(before);

  // Anybody can write such links into a post.
  const follow = async (query: string, answer: string) => {
    // The page asks before anything changes. When the question is answered, the query goes from
    // the address, so that reloading does not ask again.
    await page.goto(`${site}/people?${query}`);
    await page.getByRole("dialog").getByRole("button", { name: answer }).click();
    await page.waitForURL(`${site}/people`);
  };
  // Draws a new token at each call, as a single-use one might already be spent by the visit that
  // was declined.
  const byLink = () => {
    const { token } = createLoginToken(idOf("tomas@example.com"), { isSingleUse: true });
    return `authToken=${token}`;
  };
  await follow(byLink(), "Stay signed in");
  // A link that would sign the member out needs their consent just like one that brings another
  // person.
  await follow("logout=1", "Stay signed in");
  expect(await session()).toBe(before);
  await follow(byLink(), "Go on");
  await page.locator(ACCOUNT_MENU).getByText("Tomás").waitFor();
});

test("whoever has come by a link stays signed in where the browser deletes what pages have stored, until they sign out", async () => {
  const context = await browser.newContext();
  // Both pages belong to one context and share its cookies and stored session, like two tabs of
  // one browser.
  const [page, other] = [await context.newPage(), await context.newPage()];
  const userId = getCollection("users").findOne({ "emails.address": "mei@example.com" })?._id ?? "";
  await page.goto(`${site}/people?authToken=${createLoginToken(userId).token}`);
  await page.locator(ACCOUNT_MENU).waitFor();
  const cookies = async () => (await context.cookies()).filter(({ name }) => name.includes("session"));
  // The cookie comes with the answer to a request that the page makes after it has loaded, so it
  // is waited for.
  await expect.poll(cookies).toMatchObject([{ sameSite: "Strict" }]);
  // Kept to be put back after the sign-out, as a browser that missed the deletion would still have
  // it.
  const kept = await cookies();
  const openCode = async (tab: Page) => {
    // With the stored session gone, only the cookie can bring the member back on the next load.
    await tab.evaluate(() => localStorage.clear());
    await tab.goto(`${site}/my-qr-code`);
  };
  await openCode(page);
  await page.locator(ACCOUNT_MENU).getByText("Mei").waitFor();
  await other.goto(`${site}/people`);
  await other.locator(ACCOUNT_MENU).waitFor();

  await signOut(page);
  // Signing out in one tab has to reach the other without a reload.
  await other.locator(ACCOUNT_MENU).waitFor({ state: "detached" });
  expect(await cookies()).toEqual([]);
  // Clears the storage of the other tab as well, so the form that follows shows that neither store
  // nor cookie holds a session.
  await openCode(other);
  await other.getByLabel("E-mail").waitFor();
  // A session that has ended does not come back, whoever has its cookie still.
  await context.addCookies(kept);
  await openCode(other);
  await other.getByLabel("E-mail").waitFor();
  await expect.poll(cookies).toEqual([]);
});

test("who has come by the link of a notice proves that its mailbox is theirs before they choose a first password", async () => {
  const page = await (await browser.newContext()).newPage();
  const { table } = getCollection("users");
  const [invited] = table.find({ selector: { "emails.address": "nora@example.com" } });
  // Takes away all ways of signing in that the user has, the password included, so the one chosen
  // below would be the first.
  table.update({ _id: invited?._id }, { $unset: { services: "" } });
  const { token } = createLoginToken(invited?._id ?? "", { realm: forcedScope.communityId });
  await page.goto(`${site}/account-settings?authToken=${token}`);
  await page.getByLabel("New password").fill("my first one");
  await page.getByRole("button", { name: "Change password" }).click();
  // The form does not set the password at once. A link may have been passed on, so the mailbox has
  // to confirm it first.
  await page.getByText("We have sent a link to nora@example.com.").waitFor();
});

test("who comes by a mail where something waits for them is offered a password that no stranger knows", async () => {
  const page = await (await browser.newContext()).newPage();
  const address = "nora@example.com";
  const userId = getCollection("users").findOne({ "emails.address": address })?._id ?? "";
  const { communityId } = forcedScope;
  // Sets up a user whose hold on the address is in doubt and for whom something is kept in this
  // event until the owner shows up.
  doubtOwner(userId, address);
  keepForOwner(userId, address, communityId);
  // The token names the mailbox to which it was sent, so coming by it says something about who
  // reads that mailbox.
  const { token } = createLoginToken(userId, { realm: communityId, mailedTo: address });
  await page.goto(`${site}/people?authToken=${token}`);
  // The offer leads to a mail as well; no password is set on this page.
  await page.getByRole("button", { name: "Choose a password" }).click();
  await page.getByText(`We have sent a link to ${address}.`).waitFor();
});

test("who has an account from another event joins by the access code, or reads that only listed people come", async () => {
  const page = await (await browser.newContext()).newPage();
  const { communityId } = forcedScope;
  const email = "tomas@example.com";
  const userId = getCollection("users").findOne({ "emails.address": email })?._id;
  const personId = getCollection("people").findOne({ userId })?._id;
  // Takes the person out of the event but leaves the user and password, and changes the event's
  // entry rules in the same go. It has to be called again after each successful entry, which makes
  // a member of them once more.
  const leaveAndClose = ($set: Fields) => {
    getCollection("people-profiles").table.remove({ personId, communityId });
    getCollection("communities").table.update({ _id: communityId }, { $set });
  };
  const enter = async (tab: Page) => {
    await tab.getByLabel("E-mail").fill(email);
    await tab.getByLabel("Password").fill("harbour lights");
    await tab.getByRole("button", { name: "Sign in" }).click();
  };
  leaveAndClose({ signUpAccessCode: "pier seven" });
  await page.goto(`${site}/login`);
  await enter(page);
  // The password was right, so the page asks for the access code and does not call the sign-in
  // wrong.
  await page.getByText("This address is no member of").waitFor();
  // Only the code is filled in from here on: the form must keep the address and password through
  // both refusals.
  await page.getByLabel("Access code").fill("pier eight");
  await page.getByRole("button", { name: "Sign in" }).click();
  await page.getByText("This is not the event's access code").waitFor();
  await page.getByLabel("Access code").fill("pier seven");
  await page.getByRole("button", { name: "Sign in" }).click();
  await page.waitForURL(`${site}/registration`);

  leaveAndClose({ isSignUpEnabled: false, signInRequiredMessage: "Tickets at the pier" });
  // The first page is signed in by now, so the closed event is visited from a context without a
  // session.
  const elsewhere = await (await browser.newContext()).newPage();
  await elsewhere.goto(`${site}/login`);
  await elsewhere.getByText("Tickets at the pier").waitFor();
  await enter(elsewhere);
  // With sign-up closed no access code can help, and the page says so instead of asking for one.
  await elsewhere.getByText("You are not registered for this event with this address.").waitFor();
  // Opens the event again and removes its code and message, as the next test uses the same
  // community.
  leaveAndClose({ signUpAccessCode: null, isSignUpEnabled: true, signInRequiredMessage: null });
});

test("a member signs in at the event's provider, and hears why it fails", async () => {
  const { clientId, clientSecret, address } = provider;
  // No scopes are given here, so the ones checked below are the default.
  const oAuthProvider = { clientId, clientSecret, authorizationUrl: `${address}/authorize` };
  getCollection("communities").table.update(
    { _id: forcedScope.communityId },
    { $set: { isSsoEnabled: true, ssoStrategy: "OIDC", signInLabel: "Enter the harbour", oAuthProvider } },
  );
  provider.member = { sub: "maya", email: "maya@example.com", email_verified: true };
  provider.falsified = {};
  const page = await (await browser.newContext()).newPage();
  // The query is part of the page to which the member must return after the detour to the
  // provider.
  await page.goto(`${site}/my-agenda?from=mail`);
  await page.getByRole("button", { name: "Enter the harbour" }).click();
  await page.locator(ACCOUNT_MENU).waitFor();
  await page.waitForURL(`${site}/my-agenda?from=mail`);
  expect(provider.asked.get("scope")).toBe("openid email profile");

  // The provider now signs an identity for another attempt. The server refuses it, and the page
  // has to give the reason rather than just show the button again.
  provider.falsified = { nonce: "another" };
  await signOut(page);
  await page.getByRole("button", { name: "Enter the harbour" }).click();
  await page.getByText("could not say who you are").waitFor();
});

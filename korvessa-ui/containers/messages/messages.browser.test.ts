/*
 * Drives a browser through the inbox and the discussions of an example event, at the widths of a
 * phone and of a desktop. All but the last group of tests share one page, so their order matters:
 * those about discussions do not sign in, but go on with the session that the second test leaves.
 * Records are also read and inserted directly through the collections, past the pages.
 */
import { expect, onTestFinished, test } from "vitest";
import { ACCOUNT_MENU, signIn, visitExampleEvent } from "imports/startup/client/testing/example-event";
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";

const { address, browser } = await visitExampleEvent();

const page = await (await browser.newContext({ viewport: { width: 390, height: 800 } })).newPage();

const box = page.getByRole("searchbox", { name: "Search messages" });
const text = page.getByRole("textbox", { name: "Write a message" });
const back = page.getByRole("link", { name: "Back to all conversations" });
const goBack = page.getByRole("button", { name: "Go back" });
const conversation = page.getByRole("link", { name: /before lunch/ });

const messages = getCollection("messages");
/**
 * Without this message the whole file fails at once, and the tests below need not check for
 * undefined.
 */
const fromTomas = messages.findOne({ body: /before lunch/ }) ?? expect.fail();

/**
 * The form for signing in has to be open already. After signing out it is used without loading a
 * page.
 */
async function enterInbox(email: string): Promise<void> {
  await page.getByLabel("E-mail").fill(email);
  await page.getByLabel("Password").fill("harbour lights");
  await page.getByRole("button", { name: "Sign in" }).click();
  await page.getByRole("link", { name: "Inbox" }).first().click();
}

test("on a phone one goes from conversation to conversation, and finds the search and what was typed again", async () => {
  // For another try.
  onTestFinished(async () => {
    await page.context().clearCookies();
    await page.evaluate(() => localStorage.clear());
  });
  await page.goto(`${address}/login`);
  await enterInbox("maya@example.com");
  await page.getByRole("button", { name: "New message" }).click();
  await page.getByRole("heading", { name: "New message" }).waitFor();
  await back.click();
  // A search without results comes first. The conversation can then be clicked only once the
  // second search has brought it back.
  await box.fill("no such words");
  await box.press("Enter");
  await page.getByText("Nothing found.").waitFor();
  await box.fill("drains");
  await box.press("Enter");
  await conversation.click();
  // Never sent: it has to outlast the way back to the list and into the conversation again.
  await text.fill("For Tomás alone");
  await goBack.click();
  // inputValue waits for the field but not for its text, hence the poll.
  await expect.poll(() => box.inputValue()).toBe("drains");
  await conversation.click();
  await expect.poll(() => text.inputValue()).toBe("For Tomás alone");
});

test("whoever signs in next in the same window finds the last answer, and nothing of what was typed", async () => {
  // Its last message is removed in the end: each try begins with another one.
  const question = `Is the ferry on time on day ${Date.now()}?`;
  // The same author and recipients as in the example message, so that the new conversation is
  // between the same two people.
  const { communityId, authorId, recipientsIds } = fromTomas;
  messages.insert({ communityId, authorId, recipientsIds, isPrivate: true, body: `<p>${question}</p>` });
  const answer = `See you ${randomId()}`;
  // The list names a conversation by its last message. Maya finds it by the question, and after
  // her reply it is found by the answer.
  const answered = page.getByRole("link", { name: answer });
  // There the way out is beside the page.
  await page.setViewportSize({ width: 1200, height: 800 });
  await page.context().clearCookies();
  await page.evaluate(() => localStorage.clear());
  await page.goto(`${address}/login`);
  await enterInbox("maya@example.com");
  await page.getByRole("link", { name: question }).click();
  await text.fill(answer);
  await text.press("Enter");
  await page.getByRole("log").getByText(answer).waitFor();
  // Typed after the answer was sent, and left in the field on signing out. This is what the next
  // member must not find.
  await text.fill("Not sent");
  await page.locator(ACCOUNT_MENU).click();
  await page.getByText("Sign Out").click();
  await page.getByText("Yes, log me out").click();
  // No page is loaded in between, so whatever the app holds in memory is still there when the
  // other member comes in.
  await enterInbox("tomas@example.com");
  await answered.click();
  await page.getByRole("log").getByText(answer).waitFor();
  expect(await box.inputValue()).toBe("");
  // Read once and not polled: a text that is there at first and cleared a moment later would fail
  // too.
  expect(await text.inputValue()).toBe("");

  // With his first message the conversation goes.
  await page.getByRole("log").getByRole("button", { name: "More" }).first().click();
  await page.getByRole("log").getByRole("button", { name: "Delete" }).first().click();
  // The button in the log has the same name, so the search is narrowed to the dialog.
  await page.getByRole("dialog").getByRole("button", { name: "Delete" }).click();
  await page.getByText("Choose a conversation").waitFor();
  await expect.poll(() => answered.count()).toBe(0);
});

test("on a phone one way leads back from a discussion, and one from a new one", async () => {
  const toAll = page.getByRole("button", { name: "All discussions" });
  const begin = page.getByRole("button", { name: "New discussion" });
  await page.setViewportSize({ width: 390, height: 800 });
  await page.goto(`${address}/discussions`);
  await page.locator(".index_item").first().click();
  await goBack.waitFor();
  // count does not wait. Only because "Go back" has already appeared does 0 mean that the button
  // is absent and not just late.
  expect(await begin.count()).toBe(0);
  expect(await toAll.count()).toBe(0);
  await goBack.click();
  await begin.click();
  await toAll.click();
  await begin.waitFor();
  expect(await goBack.count()).toBe(0);
});

test("whoever comes back from a discussion on a phone stands where they were among the others", async () => {
  // So low a window leaves enough of the list below its edge for the page to scroll by 150.
  await page.setViewportSize({ width: 390, height: 300 });
  await page.goto(`${address}/discussions`);
  const last = page.locator(".index_item").last();
  await last.waitFor();
  const place = () => page.evaluate(() => window.scrollY);
  await page.evaluate(() => window.scrollTo(0, 150));
  await expect.poll(place).toBe(150);
  // Clicks from within the page. Playwright's own click would first scroll the item into view, and
  // so lose the place that is to be found again.
  await last.evaluate((item: HTMLElement) => item.click());
  await goBack.waitFor();
  // The discussion itself begins at the top and does not take over the 150 of the list.
  expect(await place()).toBe(0);
  await goBack.click();
  await expect.poll(place).toBe(150);
});

test("the browser's way back leads from one discussion to the one before, and from the first to the page before", async () => {
  await page.setViewportSize({ width: 1200, height: 800 });
  await page.goto(`${address}/discussions`);
  const open = page.locator(".index_item[aria-current]");
  const topics = ["share a taxi", "cloakroom"];
  // Leaves three steps in the history: the bare page, the taxi, the cloakroom. Going back once
  // shows the taxi again, and twice shows no discussion at all.
  for (const topic of topics) {
    await page.locator(".index_item").filter({ hasText: topic }).click();
    await open.filter({ hasText: topic }).waitFor();
  }
  await page.goBack();
  await open.filter({ hasText: topics[0] }).waitFor();
  await page.goBack();
  await page.getByText("Choose a discussion to read it.").waitFor();
  expect(new URL(page.url()).pathname).toBe("/discussions");
});

test("on a phone one step leads back from what was just begun to all the others", async () => {
  await page.setViewportSize({ width: 390, height: 800 });
  await page.goto(`${address}/discussions`);
  await page.getByRole("button", { name: "New discussion" }).click();
  const lost = `a yellow umbrella ${randomId()}`;
  // Four lines, the second of them empty and the third beginning with two spaces. Each is to
  // become a paragraph with its text unchanged.
  const typed = `Lost: ${lost}\n\n  with a wooden handle\nSeen it?`;
  await page.getByPlaceholder("What is it about?").fill(typed);
  await page.locator("[data-cy=send-message]").click();
  await goBack.waitFor();
  const lines = page.locator(".message_body p");
  await expect.poll(() => lines.allInnerTexts()).toEqual(typed.split("\n"));
  // This is the empty line. A paragraph without content would collapse to a height of 0, and the
  // gap would be lost.
  expect((await lines.nth(1).boundingBox())?.height).toBeGreaterThan(0);
  await page.goBack();
  await page.locator(".index_item").filter({ hasText: lost }).waitFor();
  // The router numbers its steps from 0, the page as loaded. The form was step 1 and the sent
  // thread took its place; as a step of its own it would be 2, and going back would end at 1.
  expect(await page.evaluate(() => window.history.state.idx)).toBe(0);
});

const { communityId } = getCollection("meetings").findOne({ name: "Parks that may flood" }) ?? expect.fail();

/** Where discussions stand below each other, with the address of their page. */
const boards = {
  // A function, so that the records are looked up when a test runs and not while the file loads.
  session: () => {
    const meetingId = getCollection("meetings").findOne({ communityId, name: "Parks that may flood" })?._id;
    return { owner: { communityId, meetingId }, path: `/meetings/${meetingId}` };
  },
  booth: () => {
    // The organisation also takes part in another event.
    const profile = getCollection("organizations-profiles").findOne({ communityId, name: "Rainwell" });
    const organizationId = profile?.organizationId;
    return { owner: { communityId, organizationId }, path: `/organizations/${organizationId}` };
  },
};

test.each([
  ["session", 1200],
  ["session", 390],
  ["booth", 1200],
  ["booth", 390],
] as const)("the discussion of a %s is read to its first post on a screen of %d px", async (name, width) => {
  const board = boards[name]();
  const forumId = getCollection("messages-forums").findOne(board.owner)?._id ?? expect.fail();
  const authorId = getCollection("people-profiles").findOne({ firstName: "Kenji" })?.personId;
  // Tells whether the twelve posts are there already, so that the second width does not insert
  // them again. Later it also leads to the id of the oldest.
  const firstPost = { forumId, body: "<p>Post 1.</p>" };
  // More than one page of them.
  if (!messages.findOne(firstPost))
    for (let post = 1; post <= 12; post++)
      messages.insert({ communityId, forumId, authorId, body: `<p>Post ${post}.</p>` });

  const context = await browser.newContext({ viewport: { width: 1200, height: 800 } });
  onTestFinished(() => context.close());
  const reader = await context.newPage();
  await signIn(reader, address, "maya@example.com");
  // Set before the discussion is opened, so that it is drawn at this width from the start.
  await reader.setViewportSize({ width, height: 800 });
  await reader.goto(`${address}${board.path}#/?tab=chat`);
  await reader.getByText("Post 12.").waitFor();
  // The wheel turns whatever lies under the pointer. A quarter of the width is 300 px of 1200, or
  // 97.5 of 390.
  await reader.mouse.move(width / 4, 400);
  const first = reader.getByText("Post 1.", { exact: true });
  const isSeen = async (): Promise<boolean> => {
    // evaluate would wait for the post to appear. While its page has not been loaded the answer
    // has to be no, so that the reading goes on.
    if ((await first.count()) === 0) return false;
    return first.evaluate((post) => {
      const { left, top } = post.getBoundingClientRect();
      // Asks what lies on top two pixels inside the corner of the post. Something that covers it
      // gives false, and so does a point off the screen, where there is no element.
      return post.contains(document.elementFromPoint(left + 2, top + 2));
    });
  };
  // Less than the part of the screen that nothing covers, also when the page follows a step late.
  const readOn = async (): Promise<boolean> => {
    await reader.mouse.wheel(0, 200);
    return isSeen();
  };
  // Each try scrolls 200 px further before it looks, so the poll itself does the reading.
  await expect.poll(readOn).toBe(true);

  // A link leads to the post, however old it is.
  await reader.goto("about:blank");
  // Coming from a blank page, this loads everything anew; a change of the hash alone would not.
  // Nobody turns the wheel this time: the page has to bring the post into view by itself.
  await reader.goto(`${address}${board.path}#/?messageId=${messages.findOne(firstPost)?._id}`);
  await expect.poll(isSeen).toBe(true);
});

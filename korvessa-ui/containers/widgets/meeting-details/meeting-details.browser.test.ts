/*
 * Tries the pages of meetings, and the invitation from a person's page, in a real browser. Two
 * people are signed in once and share their pages with all tests, while the tests change records
 * directly in the collections and wait for the open pages to follow. Each test therefore goes to
 * its own address first, and clears or restores what would disturb another test or another run.
 * Waiting is done by locators and polling, since changes reach a page with a delay.
 */
import type { Locator, Page } from "playwright-core";
import { expect, onTestFinished, test } from "vitest";
import { signIn, visitExampleEvent } from "imports/startup/client/testing/example-event";
import { getCollection } from "korvessa-platform/collection/registry";

const { address, browser } = await visitExampleEvent();

const idOf = (name: RegExp): string => getCollection("meetings").findOne({ name })?._id ?? "";

/**
 * A context for each person keeps cookies and storage apart, so that both can be signed in at the
 * same time. The theatre test relies on the width of 1200.
 */
async function open(email: string): Promise<Page> {
  const context = await browser.newContext({ viewport: { width: 1200, height: 800 } });
  const page = await context.newPage();
  await signIn(page, address, email);
  return page;
}

/**
 * Opened once for the whole file: what a test changes in a page, such as its size, is still so for
 * the next one.
 */
const [member, speaker] = await Promise.all([open("maya@example.com"), open("tomas@example.com")]);

test("at its start a session shows its film in the place of the countdown, and in the theatre if one likes", async () => {
  const _id = idOf(/^Premiere/);
  // Sets the start relative to now, so the test does not depend on the time at which it runs.
  const begin = (inSeconds: number) =>
    getCollection("meetings").table.update(
      { _id },
      { $set: { startsAt: new Date(Date.now() + 1000 * inSeconds) } },
    );
  begin(3600);
  await member.goto(`${address}/meetings/${_id}`);
  await member.getByRole("timer").waitFor();
  // Three seconds let the open page pass the start by itself, without a reload.
  begin(3);
  const film = member.locator("video");
  // The film is awaited before the timers are counted; otherwise the count could be taken before
  // the change.
  await film.waitFor();
  expect(await member.getByRole("timer").count()).toBe(0);
  const width = async () => (await film.boundingBox())?.width;
  // Measured before theatre mode, to compare with after leaving it.
  const usual = await width();
  await member.getByRole("button", { name: "Theatre mode" }).click();
  await member.getByRole("button", { name: "Leave theatre mode" }).waitFor();
  // The film is now as wide as the whole window. Polling allows for a layout that settles after
  // the button has changed.
  await expect.poll(width).toBe(1200);
  await member.keyboard.press("Escape");
  // Playwright takes a name as a part of the whole and ignores case, so without `exact` this would
  // already be content with "Leave theatre mode".
  await member.getByRole("button", { name: "Theatre mode", exact: true }).waitFor();
  await expect.poll(width).toBe(usual);
  // It is put off after all.
  begin(3600);
  await member.getByRole("timer").waitFor();
});

test("a member finds at once what a speaker adds to the session, who sees how many have come", async () => {
  const _id = idOf(/^Film/);
  const path = `${address}/meetings/${_id}`;
  // An earlier try may have added it.
  getCollection("files").remove({ name: "Slides" });
  // Both pages are open before the file exists, so the member can only get it as a live change.
  await Promise.all([member.goto(path), speaker.goto(path)]);
  await speaker.getByText("Manage", { exact: true }).click();
  await speaker.getByRole("button", { name: "Add a file" }).click();
  await speaker.getByLabel(/address of a file/).fill("https://example.com/slides.pdf");
  await speaker.getByRole("textbox", { name: "Name" }).fill("Slides");
  await speaker.getByRole("button", { name: "Save" }).click();
  await speaker.getByText("File saved").waitFor();
  await member.getByText("Slides", { exact: true }).waitFor();
  await speaker.getByRole("link", { name: "Check-in" }).click();
  // The 0 is awaited before the count is written, which shows that the 3 arrives in a page already
  // open.
  await speaker.getByRole("row", { name: "Checked-in 0" }).waitFor();
  getCollection("meetings").table.update({ _id }, { $set: { checkInsCount: 3 } });
  await speaker.getByRole("row", { name: "Checked-in 3" }).waitFor();
});

test("those who only speak at a session or wait for a seat are not among the registered", async () => {
  const _id = idOf(/^A street light/);
  await member.goto(`${address}/meetings/${_id}`);
  await member.getByRole("heading", { name: "Registered 7" }).waitFor();
  expect(await member.locator("[data-m=audience] li").count()).toBe(7);
  // Only the number changes, not the list of people: 7 less 2 who wait gives the 5 in the heading.
  getCollection("meetings").table.update({ _id }, { $set: { waitListCount: 2 } });
  await member.getByRole("heading", { name: "Registered 5, 2 on the wait list" }).waitFor();
});

test("an answer that is being written stays when its poll is closed or deleted, and is found again after leaving", async () => {
  const _id = idOf(/^Film/);
  const polls = getCollection("surveys-instances")
    .find({ entityId: _id })
    .map((poll) => poll._id);
  // Closes or opens all polls of the meeting, so it does not matter which of them the page shows.
  const close = (isClosed: boolean): void => {
    for (const poll of polls) getCollection("surveys-instances").update(poll, { $set: { isClosed } });
  };
  const answer = member.getByPlaceholder("Enter your response here...");
  const ask = member.getByRole("button", { name: "Enter your own or vote" });
  // An earlier run may have left the polls closed.
  close(false);
  await member.goto(`${address}/meetings/${_id}`);
  await ask.click();
  await answer.fill("Who cleans the cranes?");
  close(true);
  await member.getByText("This poll has been closed").waitFor();
  // Closing must not empty the field: the text is compared after the notice has come, not before.
  expect(await answer.inputValue()).toBe("Who cleans the cranes?");
  await member.getByRole("button", { name: "Back" }).click();
  await expect.poll(() => member.locator(".survey").count()).toBe(0);

  close(false);
  // A reload drops what the page holds in memory, so the answer must have been kept elsewhere to
  // be found again.
  await member.reload();
  await ask.click();
  await expect.poll(() => answer.inputValue()).toBe("Who cleans the cranes?");

  const { table } = getCollection("surveys-instances");
  // Read before the polls are removed, as there would be nothing left to put back afterwards.
  const stored = table.find({ selector: { entityId: _id } });
  // Runs after a failure too. A poll that is still there is not inserted a second time.
  onTestFinished(() => {
    // For another try.
    for (const poll of stored) if (table.count({ selector: { _id: poll._id } }) === 0) table.insert(poll);
  });
  // To the one who is writing, a deleted poll looks like a closed one: the same notice, and the
  // text stays.
  for (const poll of polls) getCollection("surveys-instances").remove(poll);
  await member.getByText("This poll has been closed").waitFor();
  expect(await answer.inputValue()).toBe("Who cleans the cranes?");
});

test("a chat shows each new line to those who follow it, and lets others read on further up, until it is closed", async () => {
  const meetingId = idOf(/^Film/);
  const path = `${address}/meetings/${meetingId}`;
  const chat = getCollection("messages-forums").findOne({ meetingId, maxLevel: 1 });
  const [author, writer] = ["Kenji", "Tomás"].map((firstName) =>
    getCollection("people-profiles").findOne({ firstName }),
  );
  // An earlier try has left its lines, and a closed chat.
  for (const person of [author, writer])
    getCollection("messages").remove({ forumId: chat?._id, authorId: person?.personId });
  getCollection("meetings").table.update({ _id: meetingId }, { $unset: { isChatDisabled: "" } });
  for (let line = 1; line <= 20; line++)
    getCollection("messages").insert({
      communityId: chat?.communityId,
      forumId: chat?._id,
      parentId: chat?.getChatRootMessage()?._id,
      authorId: author?.personId,
      // Longer than the chat is high, also on a large screen.
      body: `<p>Line ${line}</p><p>and more</p><p>and more</p>`,
    });
  await Promise.all([member.goto(path), speaker.goto(path)]);
  const lineOf = (page: Page, text: string) => page.getByRole("log").getByText(text, { exact: true });
  // Returns once the writer's own page shows the line, so that what follows does not begin before
  // it is written.
  const write = async (text: string): Promise<void> => {
    await speaker.getByPlaceholder("Write a message").fill(text);
    await speaker.keyboard.press("Enter");
    await lineOf(speaker, text).waitFor();
  };
  // The chat has to be filled before the new line comes; only then does the test show that the
  // page follows.
  await lineOf(member, "Line 20").waitFor();
  await write("Who follows sees this");
  await lineOf(member, "Who follows sees this").waitFor();
  // True if the line lies wholly between the upper and lower edge of its log. Without a log both
  // edges are 0, and a line of any height is out of view.
  const isInView = (text: string) =>
    lineOf(member, text).evaluate((line) => {
      const view = line.closest("[role=log]")?.getBoundingClientRect();
      const { top = 0, bottom = 0 } = view ?? {};
      const { top: start, bottom: end } = line.getBoundingClientRect();
      return start >= top && end <= bottom;
    });
  await expect.poll(() => isInView("Who follows sees this")).toBe(true);

  await lineOf(member, "Line 8").scrollIntoViewIfNeeded();
  // The button shows that the chat has noticed the scrolling. A line written earlier might still
  // find it following.
  await member.getByRole("button", { name: "To the latest" }).waitFor();
  await write("Who reads is not disturbed");
  await member.getByRole("button", { name: "1 new message" }).waitFor();
  // The reader's line has stayed where it was, and the new one lies outside the view.
  expect([await isInView("Line 8"), await isInView("Who reads is not disturbed")]).toEqual([true, false]);

  // One answers the last line while its author deletes it.
  const last = (page: Page) =>
    page.locator("[data-cy=article]").filter({ hasText: "Who reads is not disturbed" });
  // The speaker's second line in a row has no line of its own for its buttons: they keep clear of its text.
  const isCovered = await last(member).evaluate((line) => {
    const [buttons, text] = [line.querySelector("header"), line.querySelector("p")].map((part) =>
      part?.getBoundingClientRect(),
    );
    // A missing part counts as covered, so the test cannot pass for want of buttons or text.
    // Otherwise both must overlap: buttons that end at 40 above a text that begins at 50 are clear
    // of it, wherever they stand sideways.
    return !buttons || !text || (buttons.bottom > text.top && buttons.left < text.right);
  });
  expect(isCovered).toBe(false);
  // By keyboard: the buttons take a click only below the pointer, and the lines may move away from it.
  await last(member).getByRole("button", { name: "Reply" }).press("Enter");
  const replies = member.getByRole("region", { name: "Replies" });
  // The replies must be open with the message in them before it is deleted, or the notice below
  // would prove less.
  await replies.getByText("Who reads is not disturbed").waitFor();
  await last(speaker).getByRole("button", { name: "More" }).press("Enter");
  await last(speaker).getByRole("button", { name: "Delete" }).press("Enter");
  await speaker.getByRole("dialog").getByRole("button", { name: "Delete" }).click();
  await replies.getByText("This message could not be found.").waitFor();
  await replies.getByRole("button", { name: "Close" }).click();

  getCollection("meetings").table.update({ _id: meetingId }, { $set: { isChatDisabled: true } });
  await member.getByText("The chat is closed.").waitFor();
  expect(await member.getByPlaceholder("Write a message").count()).toBe(0);
  // Closing takes away the field for writing, but not the lines already there.
  expect(await lineOf(member, "Line 8").count()).toBe(1);
});

test("behind an invitation and its changes lies the page from which somebody was invited, and no form", async () => {
  const person = getCollection("people-profiles").findOne({ firstName: "Samuel" });
  const times = member.locator("[data-cy=time-picker] [aria-pressed]");
  const takeTime = async (time: Locator): Promise<void> => {
    await time.click();
    await member.getByRole("button", { name: "Continue" }).click();
  };
  await member.goto(`${address}/people/${person?.personId}`);
  await member.getByRole("button", { name: "Schedule meeting" }).click();
  // In the evening today has no free time left.
  await member.getByRole("button", { name: "Day after" }).click();
  // The last time is taken now and the first one when editing, so that the change is a real one
  // wherever the day offers several.
  await takeTime(times.last());
  await member.getByLabel("Subject").fill("Heat from the harbour");
  await member.getByRole("button", { name: "Send Invitation" }).click();
  await member.getByText("Edit", { exact: true }).click();
  await member.getByLabel("Duration").waitFor();
  await takeTime(times.first());
  await member.getByRole("button", { name: "Save" }).click();
  // The button to edit is back once the change is saved; going back sooner could interrupt the
  // saving.
  await member.getByText("Edit", { exact: true }).waitFor();
  // One step only: if the form or the change had left an entry of its own in the history, that
  // would appear instead of the person's page.
  await member.goBack();
  await member.getByRole("button", { name: "Schedule meeting" }).waitFor();
  expect(new URL(member.url()).pathname).toBe(`/people/${person?.personId}`);
});

test("on a phone a long poll begins with its first question, leads to what is missing, and says that it has arrived", async () => {
  const { _id: entityId = "", communityId = "" } = getCollection("meetings").findOne({ name: /^Film/ }) ?? {};
  const questions = ["Row", "Sound", "Light", "Chairs", "Drinks", "Music", "Speakers", "Way home"];
  const surveys = getCollection("surveys");
  const { insertedId = "" } = surveys.upsertSurvey(null, {
    communityId,
    survey: { name: "The evening", type: "poll", callToActionLabel: "Send answers" },
    attributes: questions.map((label) => ({ label, type: "Labels", resultType: "COUNTS" })),
    labelsByAttribute: Object.fromEntries(
      questions.map((_, at) => [at, [{ name: "Good" }, { name: "Bad" }]]),
    ),
  });
  surveys.assignToEntity({
    communityId,
    entityId,
    entityCollectionName: "meetings",
    surveysIds: [insertedId],
  });
  await member.setViewportSize({ width: 390, height: 640 });
  // The page is shared, so its size is put back, and the meeting loses the additional poll even if
  // the test fails.
  onTestFinished(async () => {
    getCollection("surveys-instances").remove({ surveyId: insertedId });
    await member.setViewportSize({ width: 1200, height: 800 });
  });
  await member.goto(`${address}/meetings/${entityId}`);
  // The meeting may show other polls as well; the last question's label picks out this one.
  const poll = member.locator(".survey").filter({ hasText: "Way home" });
  // Looks at the upper edge only, measured from the top of the window, whose height is 640. Text
  // without a box gives -1 and so counts as out of view.
  const isInView = async (text: string | RegExp): Promise<boolean> => {
    const { y = -1 } = (await poll.getByText(text).boundingBox()) ?? {};
    return y > 0 && y < 640;
  };
  const send = poll.getByRole("button", { name: "Send answers" });
  // The questions are listed above the button, and have gone out of the window.
  await send.evaluate((button) => window.scrollBy(0, button.getBoundingClientRect().top - 80));
  // Unlike `click`, a dispatched event does not scroll to the button first, so the window stays
  // where the line above has put it.
  await send.dispatchEvent("click");
  await poll.locator("form").waitFor();
  await expect.poll(() => isInView("Row")).toBe(true);

  const good = poll.getByRole("checkbox", { name: "Good" });
  // `all` does not wait, so the last of the eight boxes, at index 7, is awaited before they are
  // collected.
  await good.nth(questions.length - 1).waitFor();
  const answers = await good.all();
  // Leaves out the first question only: seven of eight are answered, and sending must lead back to
  // the missing one.
  for (const answer of answers.slice(1)) await answer.check();
  await send.click();
  // Compared inside the browser, as the focused element is known only there.
  const focused = () => answers[0]?.evaluate((answer) => answer === document.activeElement);
  await expect.poll(focused).toBe(true);
  await answers[0]?.check();
  await send.click();
  await expect.poll(() => isInView(/has been submitted/)).toBe(true);
});

/*
 * Draws messages with various limits and checks what can be read on the page: the body, the
 * control for more, the line about replies and the enlarged picture. All tests share `view`, which
 * is opened anew before each of them, with the clock standing at noon so that the ages of replies
 * can be foretold.
 */
import store from "imports/ui/store";
import { MessageOverflow } from "korvessa-ui/components/shared/message-overflow";
import { openPage, settle } from "korvessa-ui/testing";
import { afterEach, beforeEach, expect, test, vi } from "vitest";

let view: ReturnType<typeof openPage>;
beforeEach(() => {
  vi.useFakeTimers({ now: new Date("2030-01-01T12:00:00Z") });
  view = openPage(store);
});
afterEach(() => {
  view.close();
  vi.useRealTimers();
});

/**
 * Gives undefined when the element is missing, which is how the tests state that something is not
 * shown.
 */
const read = (selector: string) => view.page.querySelector(selector)?.textContent;
const click = (selector: string) => settle(() => view.page.querySelector<HTMLElement>(selector)?.click());
const image = '<img id="0" src="/a.png">';

// A row that leaves out the last texts expects those elements to be absent. "1<2" has three
// characters: a limit of 3 already adds the dots, a limit of 4 does not. Plain text offers "Show
// more" even when it is short.
test.each([
  ["fits", { textLimit: 20, paragraphCountLimit: 2 }, "<p>one</p><p>two</p>", "onetwo", undefined],
  ["has too many paragraphs", { paragraphCountLimit: 1 }, "<p>one</p><p>two</p>", "one", "Show more"],
  ["must not be shortened", { paragraphCountLimit: 1, disableOverflow: true }, "<p>a</p><p>b</p>", "ab"],
  ["is as long as the limit", { textLimit: 3, stripAllHtml: true }, "<p>1&lt;2</p>", "1<2...", "Show more"],
  ["is plain and short", { textLimit: 4, stripAllHtml: true }, "<p>1&lt;2</p>", "1<2", "Show more"],
  ["is a picture", {}, image],
])("a message that %s", (_, options, body, shown?: string, more?: string) => {
  view.draw(<MessageOverflow {...options} message={{ body }} />);
  expect([read(".message_body"), read(".show-more")]).toEqual([shown, more]);
  expect(view.page.querySelector(".attachments img") !== null).toBe(body === image);
});

test("more of a message is shown, and less again", () => {
  view.draw(<MessageOverflow paragraphCountLimit={1} message={{ body: "<p>one</p><p>two</p>" }} />);
  click(".show-more");
  expect([read(".message_body"), read(".show-more")]).toEqual(["onetwo", "Show less"]);
  click(".show-more");
  expect([read(".message_body"), read(".show-more")]).toEqual(["one", "Show more"]);
});

test("the replies say how many they are and how old the last one is, for as long as they are shown", () => {
  const open = vi.fn();
  const drawThread = (messagesCount: number, lastActivityAt: string) => {
    const message = { body: "Hi", messagesCount, lastActivityAt: new Date(lastActivityAt) };
    view.draw(<MessageOverflow showThreadReply onReplyExpandClick={open} message={message} />);
    return message;
  };
  // With no replies the line is left out, though it was asked for.
  drawThread(0, "2030-01-01T11:55:00Z");
  expect(read(".thread-participants")).toBeUndefined();
  const thread = drawThread(1, "2030-01-01T11:55:00Z");
  expect(read(".thread-participants")).toBe("1 Reply Last reply 5 minutes ago View thread ");
  // Nothing is drawn again by the test here: the age has to go from 5 to 10 minutes by itself.
  settle(() => vi.advanceTimersByTime(5 * 60_000));
  expect(read(".thread-participants_date")).toBe("Last reply 10 minutes ago");
  click(".thread-participants");
  expect(open).toHaveBeenCalledExactlyOnceWith(thread);
  // The clock now stands at 12:05, so activity at 12:03 is 2 minutes old.
  drawThread(3, "2030-01-01T12:03:00Z");
  expect(read(".thread-participants")).toBe("3 Replies Last reply 2 minutes ago View thread ");
});

test("an attached picture opens over the page until Escape is pressed", () => {
  view.draw(<MessageOverflow message={{ body: image }} />);
  const isLarge = () => view.page.querySelector(".m-full-screen") !== null;
  click(".attachment");
  expect([isLarge(), view.page.querySelectorAll(".attachment_remove").length]).toEqual([true, 1]);
  settle(() => document.dispatchEvent(new KeyboardEvent("keydown", { key: "Escape" })));
  expect(isLarge()).toBe(false);
});

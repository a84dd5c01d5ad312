/*
 * Checks how a message board finds its forum, layout, heading and open message from the address
 * and its props. One page, one community and one store serve all the tests, so each of them first
 * pushes the address it needs. Some draw the whole board and read the page, others give
 * `messagesData` to `show` and read the props it brings. The last test takes the community's
 * features away and does not give them back, so it has to stay last.
 */
import { routes } from "imports/routes/routes";
import store from "imports/ui/store";
import { getCollection } from "korvessa-platform/collection/registry";
import AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import { Messages, messagesData } from "korvessa-ui/containers/messages/messages";
import { visitWithPage } from "korvessa-ui/containers/testing/member";
import { CustomIntlProvider } from "korvessa-ui/i18n/custom-intl-provider";
import { push } from "korvessa-ui/router/actions";
import { ALL_COMMUNITY_FEATURES_VALUES } from "korvessa-utilities/constants/community-features";
import { expect, test, vi } from "vitest";

const { id, page, show, signInAs } = await visitWithPage();
await signInAs("A");

const communityId = id("communityId");
const communities = getCollection("communities").table;
communities.insert({ _id: communityId, features: ALL_COMMUNITY_FEATURES_VALUES });
store.dispatch({ type: "AUTH_SET_SCOPE", payload: { communityId } });
window.appRouter = AppRouter.create({ store, routes });

const talk = `/meetings/${id("talk")}`;
const stream = `/meetings/${id("stream")}`;

test("the place of a session's discussion is kept until its forum is known", async () => {
  store.dispatch(push(talk));
  const drawn: (string | undefined)[] = [];
  // Only the page's direct children are watched, so changes deeper in the board add no entry.
  const observer = new MutationObserver(() => drawn.push(page.page.firstElementChild?.className));
  observer.observe(page.page, { childList: true });
  page.draw(
    <CustomIntlProvider>
      <Messages key="talk" forumMode="interpolated" heading="Questions" />
    </CustomIntlProvider>,
  );
  await vi.waitFor(() => expect(page.page.querySelector("h1")?.textContent).toBe("Questions"));
  observer.disconnect();
  // The list is compared whole: first the loader, then the heading. A moment with an empty page in
  // between would add `undefined` to it.
  expect(drawn).toEqual(["loading", "board_title"]);
});

test.each([
  [
    "a session's page has threads",
    talk,
    { forumMode: "interpolated" },
    { forum: "talk's forum", layout: "threaded" },
  ],
  [
    "a poster's page has a chat",
    stream,
    { forumMode: "interpolated" },
    { forum: "stream's chat", layout: "chat" },
  ],
  ["a page of its own has an index", talk, { forumMode: "unlinked" }, { layout: "indexed" }],
  [
    "a linked inbox is one",
    "/people",
    { forumMode: "linked", forumId: id("inbox") },
    { forum: "inbox", layout: "flat" },
  ],
  ["without a forum there is nothing", "/people", { forumMode: "linked" }, { layout: undefined }],
  ["the address names a message", "/people#/?messageId=m1", {}, { messageId: "m1" }],
])("%s", async (_, path, given, brought) => {
  store.dispatch(push(path));
  // `last` reads the newest props at each call, so the wait below can try again until the forum
  // has arrived.
  const last = show(messagesData, given);
  await vi.waitFor(() => expect(last()).toMatchObject(brought));
});

test.each([
  ["a board without a heading of its own has the usual one", "unlinked", undefined, "Discussion"],
  ["a board has the heading that its administrators have chosen", "unlinked", "Ask us", "Ask us"],
  ["an inbox holds no discussion", "linked", undefined, undefined],
  ["an inbox has a heading too if it is wanted", "linked", "Letters", "Letters"],
])("%s", async (_, forumMode, heading, expected) => {
  store.dispatch(push("/people"));
  page.draw(
    <CustomIntlProvider>
      <Messages {...{ forumMode, heading }} forumId={id("inbox")} usualHeading="Discussion" />
    </CustomIntlProvider>,
  );
  // An empty page has no `h1` either, so the case that expects `undefined` would pass too early
  // without this wait.
  await vi.waitFor(() => expect(page.page.childElementCount).toBeGreaterThan(0));
  await vi.waitFor(() => expect(page.page.querySelector("h1")?.textContent).toBe(expected));
});

test("a community without discussions has none on the pages of its meetings", () => {
  communities.update({ _id: communityId }, { $set: { features: [] } });
  store.dispatch(push(talk));
  // With an interpolated board, a meeting in the address and no feature, `isOpen` gives false, and
  // no props come through.
  expect(show(messagesData, { forumMode: "interpolated" })()).toBeUndefined();
});

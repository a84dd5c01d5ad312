/*
 * Draws the components for topics, forms, searches and conversations into one shared page and
 * checks what a member would read there. Tests put records straight into the collections' tables,
 * draw, act inside `settle`, and compare texts or field values. Signing in, the store and the page
 * are set up once at module level. Only `sessionStorage` is emptied between tests: the records
 * stay, so ids must not clash, and some later tests build on what earlier ones inserted. The order
 * of the tests therefore matters, as does undoing global stubs and the change of user.
 */
import { MessageCreateForm } from "korvessa-ui/components/messages/form/create";
import type { CreateFormProps, NewMessage } from "korvessa-ui/components/messages/form/create";
import { Conversation } from "korvessa-ui/components/messages/flat/conversation";
import { FlatMessages } from "korvessa-ui/components/messages/flat/flat";
import { Partner } from "korvessa-ui/components/messages/flat/thread/partner";
import { SearchInput } from "korvessa-ui/components/messages/search";
import type { Message } from "korvessa-ui/components/messages/types";
import MessageControls from "korvessa-ui/components/messages/thread/controls";
import { Threads } from "korvessa-ui/components/messages/threaded/threads";
import { readDraft, writeDraft } from "korvessa-ui/composers/with-redux-form/keep-draft";
import { withReduxForm } from "korvessa-ui/composers/with-redux-form/with-redux-form";
import { MessagesCreate } from "korvessa-ui/containers/messages/create";
import { visitAsMember } from "korvessa-ui/containers/testing/member";
import { CommunityContext } from "korvessa-ui/contexts/community";
import { OfflineContext } from "korvessa-ui/contexts/offline";
import { CustomIntlProvider } from "korvessa-ui/i18n/custom-intl-provider";
import { openPage, settle } from "korvessa-ui/testing";
import { userId } from "korvessa-platform/accounts/current-user";
import { defaultConnection } from "korvessa-platform/client/default";
import { getCollection } from "korvessa-platform/collection/registry";
import { randomId } from "korvessa-platform/random";
import AppRouter from "korvessa-ui/composers/with-app-router/app-router";
import "korvessa-collections/collections/messages/forums";
import "korvessa-collections/collections/messages/messages/messages";
import "korvessa-collections/collections/messages/statuses";
import "korvessa-collections/collections/users";
import store from "imports/ui/store";
import { stripHtmlSimple } from "korvessa-utilities/common/html-text";
import { CRUD, GROUPS, SOURCE_ROLES, TARGET_ROLES } from "korvessa-utilities/constants/permissions";
import { noop } from "korvessa-vendor/lodash";
import { beforeEach, expect, test, vi } from "vitest";

/**
 * Awaited at the top of the module, because `communityId` and the `id` lookup are used by the
 * tests below and the member must be signed in before anything is drawn.
 */
const { id, communityId } = await visitAsMember();
window.appRouter = AppRouter.create({ store });
const { page, draw } = openPage(store);
// Drafts are kept in `sessionStorage`, so one left by an earlier test would otherwise turn up in a
// form drawn by the next.
beforeEach(() => sessionStorage.clear());

/**
 * Stands in for the server actions: they return promises, on which the components may call
 * `catch`, so a plain `noop` would not do.
 */
const later = () => Promise.resolve();
const actions = { destroy: later, pin: later, toggleLiked: later, updateReadCount: later };

test("a topic shows the last replies, and older ones two by two", () => {
  const messages = getCollection("messages");
  // The dates rise by one millisecond with the number, so the order of writing is that of the
  // digits 1 to 5.
  const replies = [1, 2, 3, 4, 5].map((number) => {
    const _id = `reply${number}`;
    const written = { _id, communityId, forumId: id("plaza"), body: `<p>Reply ${number}</p>` };
    messages.table.insert({ ...written, createdAt: new Date(number) });
    return messages.findOne(_id);
  });
  // Drops what `findOne` did not find, which also narrows the type to messages that exist.
  const found = replies.flatMap((reply) => reply ?? []);
  const drawReplies = (count: number) =>
    draw(
      <Threads
        {...actions}
        communityId={communityId}
        level={1}
        maxLevel={1}
        messages={found.slice(0, count)}
      />,
    );
  drawReplies(5);
  const more = () => page.querySelector<HTMLElement>(".show-more");
  // Gives the button's label, or undefined once the button is gone, and the last character of each
  // body run together. This works because the bodies end in a single digit: replies 4 and 5 give
  // "45".
  const shown = () => [
    more()?.textContent?.trim(),
    [...page.querySelectorAll(".message_body")].map(({ textContent }) => textContent?.slice(-1)).join(""),
  ];
  expect(shown()).toEqual(["3 older replies", "45"]);
  // Two of five are shown at first, leaving three. A click adds two, so four are shown and one is
  // left; the next click has only that one to add.
  settle(() => more()?.click());
  expect(shown()).toEqual(["1 older reply", "2345"]);
  settle(() => more()?.click());
  expect(shown()).toEqual([undefined, "12345"]);
  // Takes the list away first, so that the next one starts again with two replies instead of
  // keeping what was opened.
  draw(null);
  drawReplies(3);
  settle(() => more()?.click());
  expect(shown()).toEqual([undefined, "123"]);
  // Drawn without clearing the page, so the opened count survives. The click had two to add but
  // only one reply was there, and the count stays at three, not four: with a fourth reply the list
  // moves on to "234" and reply 1 goes behind the button.
  drawReplies(4);
  expect(shown()).toEqual(["1 older reply", "234"]);
});

/** Opens what an administrator can do with a message that a search has brought. */
function openControls(fields: object): string {
  // Every permission is granted, so what the menu offers depends only on the message. The spy
  // outlives this call and stays until a later test restores the mocks.
  vi.spyOn(getCollection("permissions"), "can").mockReturnValue(true);
  const user = String(userId());
  // The helper is called several times on the same table, so the user is inserted only where it is
  // still lacking.
  if (!getCollection("users").findOne(user)) getCollection("users").table.insert({ _id: user });
  const written = { communityId, forumId: id("plaza"), body: "<p>Hello</p>" };
  const found = getCollection("messages-search");
  // A new id for each call also serves as the `key` below: the menu is mounted afresh and closed,
  // so the click on its button opens it and never closes one left open.
  const _id = randomId();
  found.table.insert({ _id, ...written, ...fields });
  const message = found.findOne(_id);
  const community = getCollection("communities").findOne(communityId);
  if (message)
    draw(
      <CommunityContext.Provider value={{ community }}>
        <MessageControls key={_id} message={message} destroy={later} pin={later} />
      </CommunityContext.Provider>,
    );
  settle(() => page.querySelector("button")?.click());
  return page.textContent;
}

// The third value is the entry expected for pinning; undefined means that nothing about pins may
// be shown. A reply gets an entry only while it is pinned, so that it can be unpinned.
test.each([
  ["a post", {}, "Pin to the top"],
  ["a reply that was pinned", { parentId: "post", isPinned: true }, "Unpin"],
  ["a reply", { parentId: "post" }, undefined],
])("%s can be deleted, and pinned where that moves it", (_, fields, entry) => {
  const text = openControls(fields);
  expect(text).toContain("Delete");
  if (entry) expect(text).toContain(entry);
  else expect(text).not.toMatch(/pin/i);
});

test("whoever deletes a message reads whose it is and what it says", async () => {
  // No `authorId` is given, so no author's profile is found and the dialog falls back to "Unknown
  // person".
  openControls({});
  settle(() =>
    [...page.querySelectorAll("button")].find(({ textContent }) => textContent?.trim() === "Delete")?.click(),
  );
  // The dialog is looked for in the whole document body, not just in `page`, and may take a moment
  // to come.
  await vi.waitFor(() => expect(document.body.textContent).toContain("Unknown person: Hello"));
});

/** A form whose messages are answered by hand. */
function drawForm(options: Partial<CreateFormProps>) {
  window.matchMedia ??= vi.fn(() => ({ matches: false }) as MediaQueryList);
  const calls: { body: unknown; resolve: () => void; reject: (reason: string) => void }[] = [];
  const submit = ({ body }: NewMessage) =>
    new Promise<void>((resolve, reject) => void calls.push({ body, resolve, reject }));
  const Form = withReduxForm<NewMessage>({ form: "test" })(MessageCreateForm);
  draw(<Form submit={submit} onCancel={noop} {...options} />);
  // Looked up anew on each use, so that the helpers do not hold on to an element that React has
  // replaced.
  const area = (): HTMLTextAreaElement | null => page.querySelector("textarea");
  const type = (text: string) =>
    settle(() => {
      const element = area();
      // React notices only what is set past its own property of the element.
      Object.getOwnPropertyDescriptor(HTMLTextAreaElement.prototype, "value")?.set?.call(element, text);
      element?.dispatchEvent(new Event("input", { bubbles: true }));
    });
  // The long form sends with Ctrl and Enter, the short one with Enter alone, so the modifier
  // follows `useShortForm`.
  const key = { key: "Enter", ctrlKey: !options.useShortForm, bubbles: true, cancelable: true };
  const enter = () => settle(() => area()?.dispatchEvent(new KeyboardEvent("keydown", key)));
  return { calls, area, type, enter };
}

test("a message is sent once; its text stays when it is refused, and goes when it has arrived", async () => {
  const { calls, area, type, enter } = drawForm({});
  // Nothing has been typed yet, so this press must not send an empty message.
  enter();
  expect(calls).toHaveLength(0);
  type("Hello");
  enter();
  // Pressed again while the first message is still unanswered: the long form must not send it
  // twice.
  enter();
  await vi.waitFor(() => expect(calls).toHaveLength(1));
  calls[0]?.reject("The chat is closed.");
  await vi.waitFor(() => expect(page.textContent).toContain("The chat is closed."));
  expect(area()?.value).toBe("Hello");
  enter();
  await vi.waitFor(() => expect(calls).toHaveLength(2));
  // The text grows while "Hello" is on its way. When that arrives, only the part that was sent is
  // cut from the front, and "there " stays with its trailing space.
  type("Hello there ");
  calls[1]?.resolve();
  // They go on behind the space.
  await vi.waitFor(() => expect(area()?.value).toBe("there "));
});

test("lines of a chat are sent while others are on their way, and a refused one waits until the text is free", async () => {
  const { calls, area, type, enter } = drawForm({ useShortForm: true });
  for (const line of ["One", "Two", "Three"]) {
    type(line);
    enter();
    // The field is already empty after the first press, so the second has nothing to send: three
    // lines give three calls, not six.
    enter();
    expect(area()?.value).toBe("");
  }
  expect(calls.map(({ body }) => stripHtmlSimple(String(body)))).toEqual(["One", "Two", "Three"]);
  // Something is half typed when "Two" is refused, so the refused line is named beside the field
  // and must not overwrite "Fo".
  type("Fo");
  calls[1]?.reject("Too long");
  calls[0]?.resolve();
  await vi.waitFor(() => expect(page.textContent).toContain("Not sent: Two"));
  expect(page.textContent).toContain("Too long");
  expect(area()?.value).toBe("Fo");
  type("Four");
  // Sending "Four" empties the field and makes the fourth call. Now there is room, so "Two" comes
  // back into the field and the "Not sent" notice goes, while the reason stays.
  enter();
  await vi.waitFor(() => expect(area()?.value).toBe("Two"));
  expect(page.textContent).toContain("Too long");
  expect(page.textContent).not.toContain("Not sent");
  // Whoever leaves the chat meanwhile finds there what was refused.
  draw(null);
  // The form is no longer drawn when "Three" is refused, so the line goes into a draft named after
  // the form, "refused test".
  calls[2]?.reject("Too long");
  await vi.waitFor(() => expect(readDraft("refused test")).toEqual({ lines: [calls[2]?.body] }));
  // Whoever signs in here next does not.
  const member = userId();
  // Another user is signed in when "Four" is refused. The line must still be filed under the
  // member who wrote it, behind "Three", which is already there.
  defaultConnection().setUserId("somebodyElse23456");
  calls[3]?.reject("Too long");
  const lines = [calls[2]?.body, calls[3]?.body];
  // Read from the storage itself, since `readDraft` answers the present user with an empty object
  // when the draft belongs to somebody else.
  await vi.waitFor(() =>
    expect(JSON.parse(sessionStorage.getItem("draft refused test") ?? "")).toEqual({
      writerId: member,
      values: { lines },
    }),
  );
  expect(readDraft("refused test")).toEqual({});
  // Later tests ask for `userId()` again and need the member back.
  defaultConnection().setUserId(member);
});

test("a form is there as long as the event's rules let the member write in its forum", () => {
  window.matchMedia ??= vi.fn(() => ({ matches: false }) as MediaQueryList);
  // Ends the spy that allowed everything, so that the real rules decide here.
  vi.restoreAllMocks();
  // Removes a record of the same id before inserting, so it can be called again with other fields,
  // as `formsWith` does with its one rule.
  const put = (collection: string, _id: string, fields: object) => {
    const { table } = getCollection(collection);
    table.remove({ _id });
    table.insert({ _id, communityId, ...fields });
  };
  const personId = id("person A");
  const { ATTENDEE } = SOURCE_ROLES;
  put("people", personId, { userId: userId() });
  put("people-profiles", "writer", { personId, membership: {}, rolesIds: [ATTENDEE] });
  // Each role's record has the role's constant as both id and name, because the rule below refers
  // to roles by these values.
  for (const name of [ATTENDEE, ...Object.values(TARGET_ROLES)]) put("permissions-roles", name, { name });
  put("messages-forums", "square", { isPrivate: false });
  put("messages-forums", "letters", { isPrivate: true });
  const community = getCollection("communities").findOne(communityId);
  draw(
    <CommunityContext.Provider value={{ community }}>
      {["square", "letters"].map((forumId) => (
        <MessagesCreate key={forumId} form={forumId} forumId={forumId} showAvatar={false} />
      ))}
    </CommunityContext.Provider>,
  );
  // Replaces the single rule and tells for each forum, in the order drawn, whether there is a text
  // field. Nothing is drawn again by hand: the forms must follow the change in the permissions
  // themselves. With only the public target the answer is true for "square" and false for
  // "letters".
  const formsWith = (...targetIds: string[]) => {
    const rule = { group: GROUPS.MESSAGES, can: [CRUD.CREATE], sourceIds: [ATTENDEE], targetIds };
    settle(() => put("permissions", "may write", rule));
    return [...page.querySelectorAll(".new-message, .new-message_closed")].map(
      (element) => element.querySelector("textarea") !== null,
    );
  };
  const { MESSAGE_PRIVATE, MESSAGE_PUBLIC } = TARGET_ROLES;
  expect(formsWith(MESSAGE_PUBLIC)).toEqual([true, false]);
  expect(formsWith(MESSAGE_PRIVATE)).toEqual([false, true]);
  expect(formsWith(MESSAGE_PUBLIC, MESSAGE_PRIVATE)).toEqual([true, true]);
});

// The forum "square" and the rule "may write" come from the test before; only the question is
// added here.
test("whoever leaves an answer finds it again, and is given it back when its message is deleted", async () => {
  const { table } = getCollection("messages");
  table.insert({ _id: "question", communityId, forumId: "square" });
  const form = <MessagesCreate form="answer" forumId="square" parentId="question" showAvatar={false} />;
  writeDraft("answer", { body: "<p>At ten</p>" });
  draw(form);
  // The question still exists, so leaving the form keeps its draft.
  draw(null);
  expect(readDraft("answer")).toEqual({ body: "<p>At ten</p>" });
  draw(form);
  // Removed while the form is drawn and before it is left. There is nothing left to answer, so the
  // draft is dropped and its text is shown to the writer instead.
  table.remove({ _id: "question" });
  draw(null);
  expect(readDraft("answer")).toEqual({});
  await vi.waitFor(() => expect(document.body.textContent).toMatch(/has been deleted.*At ten/));
});

test("what was typed into a search stays while the connection is lost and found again", async () => {
  const search = (isConnected: boolean) =>
    draw(
      <OfflineContext value={isConnected}>
        <SearchInput className="searchBox" onClear={noop} />
      </OfflineContext>,
    );
  const field = () => page.querySelector("input");
  search(true);
  const first = field();
  // Set on the element itself, unknown to React. The text can last only if the very same input
  // stays in the page when the hint comes and goes.
  if (first) first.value = "harbour";
  search(false);
  // The hint's tooltip is loaded lazily, so it appears some time after the connection is lost.
  await vi.waitFor(() => expect(page.querySelector(".searchHint")).not.toBeNull());
  expect([field()?.value, field()?.disabled]).toEqual(["harbour", true]);
  search(true);
  expect([field()?.value, field()?.disabled]).toEqual(["harbour", false]);
});

test("a conversation bears the name of who else is in it, also when nobody knows it any more", () => {
  const { table } = getCollection("people-profiles");
  table.insert({ _id: "me", personId: "me", communityId, firstName: "Maya", lastName: "Lindqvist" });
  table.insert({ _id: "you", personId: "you", communityId, firstName: "Omar", lastName: "Haddad" });
  getCollection("messages").table.insert({ _id: "talk", communityId, authorId: "me" });
  // Rewrites the recipients of the one conversation, reads it again and draws it for "me". The
  // partners are the profiles found for the other recipients, so "removed", who has no profile,
  // leaves that list empty.
  const nameWith = (...recipientsIds: string[]) => {
    getCollection("messages").table.update({ _id: "talk" }, { $set: { recipientsIds } });
    const message = getCollection("messages").findOne("talk");
    const partners = getCollection("people-profiles")
      .find({ personId: { $in: recipientsIds.filter((id) => id !== "me") } })
      .fetch();
    draw(message && <Partner message={message} personId="me" partners={partners} />);
    return page.textContent;
  };
  expect(nameWith("you")).toContain("Omar Haddad");
  expect(nameWith("removed")).toBe("Unknown person");
  // Author and sole recipient are both "me": a conversation with oneself, which bears one's own
  // name although there are no partners.
  expect(nameWith("me")).toContain("Maya Lindqvist");
  // The recipients are the same as before, but without an author somebody else must have begun it,
  // so the reader's own name would be wrong.
  getCollection("messages").table.update({ _id: "talk" }, { $unset: { authorId: "" } });
  expect(nameWith("me")).toBe("Unknown person");
});

test("what somebody wrote who has left a group stands under nobody else's name", () => {
  vi.stubGlobal(
    "ResizeObserver",
    class {
      observe = noop;
      disconnect = noop;
    },
  );
  // The author "gone" has no profile and is not among the recipients, so neither the reader nor
  // the one partner may be taken for the writer.
  const { table } = getCollection("messages");
  table.insert({
    _id: "dinner",
    communityId,
    authorId: "gone",
    recipientsIds: ["me", "you"],
    body: "<p>Mine?</p>",
  });
  const show = () => {
    const message = getCollection("messages").findOne("dinner") ?? expect.fail();
    // This profile was inserted by the test before.
    const partners = getCollection("people-profiles").find({ personId: "you" }).fetch();
    draw(
      <Conversation {...actions} personId="me" message={message} messages={[message]} partners={partners} />,
    );
    return [page.querySelector(".message_body")?.textContent, page.querySelector(".m-two")];
  };
  expect(show()).toEqual(["Mine?", null]);
  // The second way to be without an author: the id itself is missing, not just the profile behind
  // it. The new body proves that the changed message was drawn.
  table.update({ _id: "dinner" }, { $set: { body: "<p>Left</p>" }, $unset: { authorId: "" } });
  expect(show()).toEqual(["Left", null]);
  vi.unstubAllGlobals();
});

test("in a discussion somebody unknown stands for whoever hides from its reader, or has left", async () => {
  const messages = getCollection("messages");
  const forumId = randomId();
  getCollection("messages-forums").table.insert({ _id: forumId, communityId });
  // One author has an id without a profile, the other message has no author at all; both must end
  // in the same words.
  for (const author of [{ authorId: "hidden" }, {}])
    messages.table.insert({ ...author, _id: randomId(), communityId, forumId, body: "<p>Hi</p>" });
  const found = messages.find({ forumId }).fetch();
  draw(null);
  draw(<Threads {...actions} communityId={communityId} level={1} maxLevel={1} messages={found} />);
  const names = () => [...page.querySelectorAll(".name")].map(({ textContent }) => textContent);
  await vi.waitFor(() => expect(names()).toEqual(["Unknown person", "Unknown person"]));
});

test("of a long conversation only the end is drawn, until somebody reads further up or prints it", () => {
  // Replaced whenever a `SightObserver` is made, so calling it tells the newest observer that its
  // element has come into sight.
  let readOldest = noop;
  class Observer {
    observe = noop;
    disconnect = noop;
  }
  class SightObserver extends Observer {
    constructor(tell: (entries: readonly object[]) => void) {
      super();
      readOldest = () => tell([{ isIntersecting: true }]);
    }
  }
  vi.stubGlobal("IntersectionObserver", SightObserver);
  vi.stubGlobal("ResizeObserver", Observer);
  const messages = getCollection("messages");
  const lines = Array.from({ length: 120 }, (_, number) => {
    messages.table.insert({ _id: `line${number}`, communityId, body: `<p>Line ${number}</p>` });
    // A message that was not found becomes an empty array, which `flat` removes.
    return messages.findOne(`line${number}`) ?? [];
  }).flat();
  const [message] = lines;
  if (message) draw(<Conversation {...actions} message={message} messages={lines} partners={[]} />);
  const shown = () => [...page.querySelectorAll(".message_body")].map(({ textContent }) => textContent);
  expect([shown().length, shown().at(-1)]).toEqual([50, "Line 119"]);
  settle(() => readOldest());
  expect([shown().length, shown()[0]]).toEqual([100, "Line 20"]);
  // Dispatched without `settle` and checked at once: the remaining lines must be drawn within the
  // event itself, for the browser prints right after it.
  window.dispatchEvent(new Event("beforeprint"));
  expect([shown().length, shown()[0]]).toEqual([120, "Line 0"]);
  vi.unstubAllGlobals();
});

test("whoever reads further up in a conversation is told what comes, and has read it when they go there", () => {
  class Observer {
    observe = noop;
    disconnect = noop;
  }
  vi.stubGlobal("ResizeObserver", Observer);
  const messages = getCollection("messages");
  const updateReadCount = vi.fn(later);
  const lines: Message[] = [];
  // Adds one message from somebody else and draws the conversation with a new array. The first
  // message is the conversation itself and later ones point to it by `postId`; the number also
  // sets the date, so the second is written at `new Date(2)`.
  const receive = (): void => {
    const number = lines.length + 1;
    const _id = `news${number}`;
    const written = { _id, communityId, authorId: "writer", body: `<p>News ${number}</p>` };
    messages.table.insert({
      ...written,
      ...(number > 1 && { postId: "news1" }),
      createdAt: new Date(number),
    });
    lines.push(messages.findOne(_id) ?? expect.fail());
    const given = { ...actions, updateReadCount, personId: "reader", partners: [] };
    draw(<Conversation {...given} message={lines[0] ?? expect.fail()} messages={[...lines]} />);
  };
  // Position 0 is the end of the list, and negative values lie further up. The event is sent by
  // hand so that the component learns of the new position.
  const scrollTo = (position: number): void => {
    const list = page.querySelector("[role=log]") ?? expect.fail();
    list.scrollTop = position;
    settle(() => list.dispatchEvent(new Event("scroll")));
  };
  const seen = () => [
    page.querySelector(".chat_to-end")?.textContent?.trim(),
    updateReadCount.mock.calls.length,
  ];
  receive();
  expect(seen()).toEqual([undefined, 1]);
  scrollTo(-500);
  // The reader is 500 pixels above the end, so the message is announced but not counted as read:
  // the number of calls stays at one.
  receive();
  expect(seen()).toEqual(["1 new message", 1]);
  scrollTo(0);
  expect(seen()).toEqual([undefined, 2]);
  // Everything up to the second message is now read, hence its date, while the id is that of the
  // conversation.
  expect(updateReadCount).toHaveBeenLastCalledWith({ messageId: "news1", readUntil: new Date(2) });
  vi.unstubAllGlobals();
});

test("a link to write to somebody who is not there lets its reader choose others", async () => {
  draw(
    <CustomIntlProvider>
      <FlatMessages {...actions} recipientId="no such person" />
    </CustomIntlProvider>,
  );
  // First comes the notice, then a form in which recipients can be chosen; the unknown id must not
  // appear there as if it were a name.
  await vi.waitFor(() => expect(page.textContent).toContain("This person is not there any more."));
  await vi.waitFor(() => expect(page.querySelector(".new-message_recipients")).not.toBeNull());
  expect(page.querySelector(".new-message")?.textContent).not.toContain("no such person");
});

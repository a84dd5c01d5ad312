/*
 * Draws the real popup container on a test site and checks what callers and staff read while a
 * call record changes. A test usually stores a call with `ring`, changes its fields or presses a
 * button, and waits for the title to follow. Site, page and sign-in are shared, so the order of
 * the tests counts: several rely on the staff sign-in and the drawn frame that earlier ones leave
 * behind.
 */
import { routes } from "imports/routes/routes";
import store from "imports/ui/store";
import { getCollection } from "korvessa-platform/collection/registry";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { TalkNowPopupContainer } from "korvessa-ui/containers/talk-now/popup";
import { useCommunity } from "korvessa-ui/hooks/use-community";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { visitSite } from "korvessa-ui/hooks/testing/event-site";
import { push } from "korvessa-ui/router/actions";
import { eventually, openPage, settle, typeInto } from "korvessa-ui/testing";
import { COLLECTIONS_NAMES as C } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { afterAll, expect, test, vi } from "vitest";

const site = await visitSite();
const { people, organizationId, communityId } = site;
const { member, staff } = people;
const { page, draw, close } = openPage(store);
// The page is closed before the site is left, and the returned promise makes the runner wait for
// the site.
afterAll(() => {
  close();
  return site.leave();
});
const Router = withAppRouter({ routes, store })(() => null);
draw(<Router />);
subscribe("extraInitialData", {});

const [booth] = await site.find(C.ORGANIZATIONS_PROFILES);
// A known name, so that the title for busy staff can be compared word for word further down.
await site.change(C.ORGANIZATIONS_PROFILES, booth._id, { name: "Rainwell" });
/**
 * The ringing is observed through these two. `play` resolves, as it does in a browser that is
 * allowed to play.
 */
const play = vi.spyOn(HTMLMediaElement.prototype, "play").mockResolvedValue();
const pause = vi.spyOn(HTMLMediaElement.prototype, "pause").mockReturnValue();

/** As the frame of all pages has it. */
function Frame() {
  const { profile } = useCurrentUser();
  return <TalkNowPopupContainer community={useCommunity()} profile={profile} />;
}

/**
 * Undefined when there is no popup, which is how the tests see that it has gone.
 */
const title = () => page.querySelector(".talkNowPopup_title")?.textContent;
const button = (text: string) =>
  [...page.querySelectorAll("button")].find(({ textContent }) => textContent === text);
/**
 * By default the member calls the booth and staff is rung. Fields that are passed come last and
 * win. The result is the id under which the call is changed or looked up later.
 */
const ring = (fields: object = {}) =>
  site.store(C.ORGANIZATIONS_TALK_NOW, {
    communityId,
    organizationId,
    personId: member.personId,
    responderId: staff.personId,
    responderIds: [staff.personId],
    createdAt: new Date(),
    ...fields,
  });

test("staff is rung until the call is answered, here or elsewhere", async () => {
  await site.signInAs("staff");
  draw(<Frame />);
  const call = await ring();
  await eventually(() => expect(title()).toBe("Incoming call..."));
  await eventually(() => expect(play).toHaveBeenCalled());
  expect(pause).not.toHaveBeenCalled();
  expect(button("Hang Up")).toBeUndefined();
  await site.change(C.ORGANIZATIONS_TALK_NOW, call, { cancelledAt: new Date() });
  await eventually(() => expect(pause).toHaveBeenCalled());
  expect(title()).toBeUndefined();
});

test("who declines is told once for good that they are away now", async () => {
  // Waits until the popup has gone, so that a second call can't be mistaken for the first.
  const decline = async () => {
    const call = await ring();
    await eventually(() => expect(button("Decline")).toBeDefined());
    settle(() => button("Decline")?.click());
    await eventually(() => expect(title()).toBeUndefined());
    return call;
  };
  await decline();
  const link = () =>
    [...document.querySelectorAll("a")].find((each) => each.textContent?.startsWith("Don't show"));
  await eventually(() => expect(document.body.textContent).toContain('Unavailable for "Talk Now"'));
  settle(() => link()?.click());
  await eventually(() => expect(link()).toBeUndefined());
  const second = await decline();
  // The missing link proves something only once the second decline has reached the record; checked
  // earlier, it would be missing in any case.
  await eventually(() =>
    expect(getCollection(C.ORGANIZATIONS_TALK_NOW).findOne(second)?.declinedBy).toEqual([staff.personId]),
  );
  expect(link()).toBeUndefined();
});

test("who accepts goes to the meeting, once", async () => {
  const call = await ring();
  await eventually(() => expect(button("Accept")).toBeDefined());
  settle(() => button("Accept")?.click());
  await eventually(() => expect(title()).toMatch(/^In a call with/));
  const path = () => store.getState().routing.locationBeforeTransitions?.pathname;
  const meetingId = getCollection(C.ORGANIZATIONS_TALK_NOW).findOne(call)?.meetingId;
  await eventually(() => expect(path()).toBe(`/meetings/virtual/private/${meetingId}`));
  // Leaves the meeting page and then touches the record. The popup gets the changed call but must
  // not lead to the meeting a second time, so the path stays at `/people` and a link is offered
  // instead.
  store.dispatch(push("/people"));
  await site.change(C.ORGANIZATIONS_TALK_NOW, call, { updatedAt: new Date() });
  await eventually(() => expect(page.querySelector("a")?.textContent).toBe("Go to the meeting"));
  expect(path()).toBe("/people");
  settle(() => button("Hang Up")?.click());
  await eventually(() => expect(title()).toBeUndefined());
  await eventually(() => expect(document.body.textContent).toMatch(/Your call with .+ has ended/));
});

test("whoever has answered reads that the caller does not come, until they do", async () => {
  // Answered ten seconds ago and without `followedAt`, so the caller counts as late. Setting
  // `followedAt` is what turns the title into that of a running call.
  const call = await ring({ respondedAt: new Date(Date.now() - 10_000) });
  await eventually(() => expect(title()).toMatch(/has not come yet/));
  await site.change(C.ORGANIZATIONS_TALK_NOW, call, { followedAt: new Date() });
  await eventually(() => expect(title()).toMatch(/^In a call with/));
  await site.change(C.ORGANIZATIONS_TALK_NOW, call, { endedAt: new Date() });
  await eventually(() => expect(title()).toBeUndefined());

  await site.signInAs("member");
  // The same from the caller's side: nobody presses a button here, and `followedAt` still has to
  // appear on the record.
  const own = await ring({ respondedAt: new Date() });
  await eventually(() =>
    expect(getCollection(C.ORGANIZATIONS_TALK_NOW).findOne(own)?.followedAt).toBeDefined(),
  );
  await site.change(C.ORGANIZATIONS_TALK_NOW, own, { endedAt: new Date() });
  // The next test writes a note as staff and doesn't sign in itself.
  await site.signInAs("staff");
});

test("a note that staff is writing outlives the call, and a look at the other tab", async () => {
  await site.store(C.LEADS, { organizationId, personId: member.personId, type: "ACTIVE" });
  const call = await ring({ respondedAt: new Date() });
  await eventually(() => expect(page.querySelector("textarea")).not.toBeNull());
  typeInto(page.querySelector("textarea"), "Wants ten");
  // Goes to the other tab and back; the text must survive this as well as the end of the call.
  settle(() => button("My notes")?.click());
  settle(() => button("Lead")?.click());
  await site.change(C.ORGANIZATIONS_TALK_NOW, call, { endedAt: new Date() });
  // An ended call would normally take the popup with it. The unsaved note keeps it open, and
  // saving lets it close.
  await eventually(() => expect(title()).toMatch(/has ended$/));
  expect(page.querySelector("textarea")?.value).toBe("Wants ten");
  settle(() => button("Save Note")?.click());
  await eventually(() => expect(title()).toBeUndefined());
  // Matching an array also compares its length, so this rules out a second lead or a note saved
  // twice.
  expect(await site.find(C.LEADS)).toMatchObject([{ notes: [{ message: "Wants ten" }] }]);
});

// A direct call was meant for one person, so nobody answering is all there is to say; a call to
// the booth names the organisation.
test.each([
  [{ isDirectCall: true }, "No answer"],
  [{}, "All Rainwell representatives are busy"],
])(
  "a caller whom nobody has answered is offered what they can do, until they close it: %j",
  async (kind, text) => {
    await site.signInAs("member");
    const call = await ring(kind);
    await eventually(() => expect(title()).toMatch(/^Calling/));
    await site.change(C.ORGANIZATIONS_TALK_NOW, call, { endedAt: new Date() });
    await eventually(() => expect(title()).toBe(text));
    // The server tells of it for a minute; what somebody is writing stays.
    await site.change(C.ORGANIZATIONS_TALK_NOW, call, { endedAt: new Date(0) });
    // Waits until the record has left the client, so the title that remains must come from what
    // the popup itself has kept.
    await eventually(() => expect(getCollection(C.ORGANIZATIONS_TALK_NOW).findOne(call)).toBeUndefined());
    expect(title()).toBe(text);
    // Brings the ended call back before closing, so that the popup has a record from which it
    // could wrongly open again.
    await site.change(C.ORGANIZATIONS_TALK_NOW, call, { endedAt: new Date() });
    await eventually(() => expect(getCollection(C.ORGANIZATIONS_TALK_NOW).findOne(call)).toBeDefined());
    settle(() => page.querySelector<HTMLElement>("[aria-label=Close]")?.click());
    // A new key makes React mount a fresh frame without the old state. That the popup stays away
    // shows that the closing is remembered outside of the component.
    draw(<Frame key={call} />);
    await eventually(() => expect(title()).toBeUndefined());
  },
);

/*
 * Runs scans of badges and codes, want-to-meet requests and list filters against one test site.
 * The checks read the text of the page, the calls to the lead and check-in setters, and what is
 * sent through `scanMethod.call`. Site, store and connection are shared by the tests, so records
 * and the signed-in person carry over and each test signs in whom it needs. Codes arrive through a
 * stubbed `prompt` or, in the phone test, a stubbed camera. Tests that go offline or replace the
 * scan call put both back, because the next test uses the same ones.
 */
import { cordovaRedirect } from "imports/ui/actions/cordova/helpers";
import store from "imports/ui/store";
import { wantToMeetCreate } from "korvessa-api/api/meetings/want-to-meet/create";
import { scanMethod } from "korvessa-api/api/scanner/methods/scan";
import Meeting from "korvessa-collections/models/meetings/meeting";
import { logout } from "korvessa-platform/accounts/client";
import { defaultConnection } from "korvessa-platform/client/default";
import { getCollection } from "korvessa-platform/collection/registry";
import { MethodError } from "korvessa-platform/errors";
import { TRY_LATER } from "korvessa-platform/methods/caller-error";
import { close } from "korvessa-ui/actions/flashes";
import { saveListFilterDispatcher, unsetListFilterAction } from "korvessa-ui/actions/list-filter";
import { onScan } from "korvessa-ui/actions/scanner";
import { callCreateWantToMeetMethod, callRemoveWantToMeetMethod } from "korvessa-ui/actions/want-to-meet";
import { CheckIn } from "korvessa-ui/components/widgets/scanner/check-in";
import { visitSite } from "korvessa-ui/hooks/testing/event-site";
import { openPage } from "korvessa-ui/testing";
import { CHECK_IN_SCAN_WAIT_TIME } from "korvessa-utilities/common/scanner";
import { COLLECTIONS_NAMES as C } from "korvessa-utilities/constants/collections-names";
import { isOfBadges } from "korvessa-utilities/lib/ddp/methods-store";
import { isOnline, setOnline } from "korvessa-utilities/lib/offline/offline";
import { createElement } from "korvessa-vendor/react";
import { afterAll, beforeEach, expect, onTestFinished, test, vi } from "vitest";

/**
 * `vi.mock` is moved above the imports, so its factory can only use what is hoisted as well. Tests
 * change the field and keep the object, because the mock reads `isHere` anew at each call.
 */
const shell = vi.hoisted(() => ({ isHere: false }));
vi.mock("korvessa-utilities/lib/cordova/cordova", async (original) => ({
  ...(await original<object>()),
  isCordova: () => shell.isHere,
}));

/**
 * The site has to be up before the lines below take the people and ids out of it, hence the await
 * at the top level.
 */
const site = await visitSite();
const { dispatch } = store;
const { people, organizationId, communityId, meetingId } = site;
afterAll(site.leave);
vi.spyOn(console, "error").mockReturnValue(undefined);

/**
 * Messages appear some time after the action, so this tries again until the text is on the page or
 * the wait runs out.
 */
const says = (text: string) => vi.waitFor(() => expect(document.body.textContent).toContain(text));
const [setLead, setCheckIn] = [vi.fn(), vi.fn()];
// This forgets recorded calls but keeps implementations, so the silenced `console.error` stays
// silent. Counts such as `toHaveBeenCalledOnce` on the shared setters start from zero in each
// test.
beforeEach(() => void vi.clearAllMocks());

/** Scans codes one after the other, as a browser asks for them. */
function scan(codes: readonly (string | null)[], terms: object = {}): Promise<void> {
  // Codes queued with `mockReturnValueOnce` are handed out first, in order. With two codes, the
  // third prompt and later ones get "e", which the first test shows to be answered with a reading
  // error.
  const ask = vi.fn<(text?: string) => string | null>();
  for (const code of codes) ask.mockReturnValueOnce(code);
  vi.stubGlobal("prompt", ask.mockReturnValue("e"));
  // `terms` is spread last, so a test can replace even `dispatch`, as the door check below does.
  return onScan({ dispatch, setLead, setCheckIn, ...terms })();
}

test("a code signs somebody in, or says why it does not", async () => {
  // The given redirect is spread after `dispatch`, so one that brings its own `dispatch` keeps it.
  globalThis.cordovaRedirect = (redirect) => cordovaRedirect({ dispatch, ...redirect });
  // `prompt` gives null when somebody cancels it, and that passes without a message. The empty
  // text further down is an answer without content and does get one.
  await scan([null]);
  expect(document.body.textContent).not.toContain("QR Code");
  await site.signInAs("member");
  // Not awaited yet: the scan stays open until the question about signing in is answered, so
  // waiting here would never reach the click below.
  const scanned = scan([await site.loginCode("staff")]);
  await says("Stay signed in");
  const buttons = [...document.querySelectorAll("button")];
  buttons.find(({ textContent }) => textContent === "Stay signed in")?.click();
  await scanned;
  await scan([""]);
  await says("No content found on QR Code.");
  expect(document.body.textContent).not.toContain("successfully");
  // Staying signed in means that the scanned code of the staff member has not replaced the
  // session.
  expect(defaultConnection().userId()).toBe(people.member.userId);
  await logout();
  await scan([people.member.userId]);
  await says("You are not logged in.");
  await scan(["e"]);
  await says("Error reading QR Code.");
  expect(setLead).toHaveBeenCalledWith(null);

  // A browser that forbids storage throws where somebody asks for it.
  vi.stubGlobal("sessionStorage", undefined);
  await scan([await site.loginCode("staff")]);
  // This also takes away the stubbed `prompt`, which does no harm because `scan` stubs it anew
  // each time.
  vi.unstubAllGlobals();
  await says("You have been successfully logged in.");
  expect(defaultConnection().userId()).toBe(people.staff.userId);
  // The query is part of the comparison, so anything of the login code left in the address would
  // fail here.
  expect(window.location.pathname + window.location.search).toBe("/people");
  await logout();
});

test("staff collects leads; at a door one badge follows the other until somebody has to decide", async () => {
  await site.signInAs("staff");
  // Leads are collected only for an organization whose profile allows it, so this has to be stored
  // before the first scan.
  await site.change(C.ORGANIZATIONS_PROFILES, (await site.find(C.ORGANIZATIONS_PROFILES))[0]._id, {
    enabledForLeadRetrieval: true,
  });
  await scan([people.member.userId], { staffOrganizationId: organizationId });
  const lead = { isLead: true, organizationId, personId: people.member.personId };
  // While the answer is on its way nobody writes a note on the last lead.
  await vi.waitFor(() => expect(setLead.mock.calls).toEqual([[null], [expect.objectContaining(lead)]]));
  // Having come in by the event's code, they go on with the next badge.
  await site.change(C.COMMUNITIES, communityId, { isEventCheckInEnabled: true });
  setLead.mockClear();
  // One call of `scan` serves both prompts: the event's own code checks the staff member in, then
  // the badge gives the lead.
  await scan([communityId, people.otherMember.userId], { staffOrganizationId: organizationId });
  const next = { ...lead, personId: people.otherMember.personId };
  await vi.waitFor(() => expect(setLead).toHaveBeenLastCalledWith(expect.objectContaining(next)));
  await scan(["nobodyNobody23456"], { staffOrganizationId: organizationId });
  await says("Scanned data was not found in this event");
  // An unknown code also takes the previous lead off the screen, so that nothing is noted on the
  // wrong person.
  expect(setLead).toHaveBeenLastCalledWith(null);

  await site.signInAs("administrator");
  // The wrapper passes actions on to the real store, so messages still appear while the calls can
  // be checked.
  const told = vi.fn(dispatch);
  const door = { meetingIdToCheckIn: meetingId, dispatch: told };
  // The first badge is let in and the next prompt follows by itself. The second person lacks a
  // membership, so the question reaches `setCheckIn`.
  await scan([people.otherMember.userId, people.member.userId], door);
  await says('checked-in into "Keynote".');
  // They have no seat.
  await vi.waitFor(() =>
    expect(setCheckIn).toHaveBeenLastCalledWith(expect.objectContaining({ isMissingMembership: true })),
  );
  // The last one's success does not lie over the question.
  expect(told).toHaveBeenCalledWith(close(expect.any(String)));
});

test("a phone's camera opens once for each badge, also when somebody is faster than it", async () => {
  await site.signInAs("staff");
  const answer = { isCheckIn: true, isFastScan: true, fastScanMessage: "Ada is in.", pathToRedirect: false };
  const sent = vi.spyOn(scanMethod, "call").mockReturnValue(answer as never);
  // Each opened camera leaves its callback here. Taking one out and calling it plays the reading
  // of a badge, so the length tells how many cameras are open.
  const cameras: ((read: Readonly<{ text: string }>) => void)[] = [];
  vi.stubGlobal("cordova", { plugins: { barcodeScanner: { scan: (read: never) => cameras.push(read) } } });
  // Only these two timers are faked. Promises run as usual, and the async advance lets them settle
  // between timers.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  shell.isHere = true;
  // Registered as a cleanup, so that the shell flag and the timers are reset even when an
  // expectation fails.
  onTestFinished(() => {
    shell.isHere = false;
    vi.useRealTimers();
    sent.mockRestore();
  });
  const start = onScan({ dispatch, setLead, setCheckIn, meetingIdToCheckIn: meetingId });
  void start();
  // With a wait of T, badge 1 is read, T/2 passes, somebody presses start, and another T passes.
  // The automatic reopening and the press must together leave one camera. Badge 2 gets the same
  // 1.5 T without a press, and again one camera is open.
  for (const text of ["badge 1", "badge 2"]) {
    cameras.shift()?.({ text });
    await vi.advanceTimersByTimeAsync(CHECK_IN_SCAN_WAIT_TIME / 2);
    if (text === "badge 1") void start();
    await vi.advanceTimersByTimeAsync(CHECK_IN_SCAN_WAIT_TIME);
    expect(cameras).toHaveLength(1);
  }
});

test("whoever is scanned at a door without a connection has gone in, and nobody is asked about them later", async () => {
  await site.signInAs("staff");
  setOnline(false);
  isOnline({ reactive: true });
  // Returning undefined means that there is no answer yet; the test plays the late answer itself
  // through the recorded callback.
  const sent = vi.spyOn(scanMethod, "call").mockReturnValue(undefined);
  await scan([people.member.userId], { meetingIdToCheckIn: meetingId });
  await says("Your changes have been stashed");
  expect(sent).toHaveBeenCalledOnce();
  const { personId } = people.member;
  const checkedIn = { isCheckIn: true, personId, personFullName: "Ada", decoded: "badge" } as const;
  const undecided = { ...checkedIn, isMissingMembership: true, isMeetingOverCapacity: false } as const;
  // The second argument of `call` is the callback, taking error and result. The late answer says
  // that a membership is missing, which would normally raise a question. Here the scan is sent a
  // second time instead, forced like the first, and `setCheckIn` has only had its initial null.
  sent.mock.lastCall?.[1]?.(undefined, undecided);
  expect(sent.mock.calls.map(([terms]) => terms.isForceCheckIn)).toEqual([true, true]);
  expect(setCheckIn.mock.calls).toEqual([[null]]);
  sent.mockRestore();
  setOnline(true);
  isOnline({ reactive: true });
});

test("a badge beyond the limit of a booth waits on the device", async () => {
  await site.signInAs("staff");
  const setItem = vi.fn(async () => {});
  // An empty store that accepts writes, so the single `setItem` call checked below can only come
  // from this scan.
  const nothing = { iterate: async () => {}, removeItem: async () => {}, waiting: () => [] };
  vi.stubGlobal("methodsStore", { ...nothing, setItem });
  const sent = vi.spyOn(scanMethod, "call").mockReturnValue(undefined);
  await scan([people.member.userId], { staffOrganizationId: organizationId });
  // `lastCall` is read anew in each round. The first refusal makes the scan go out again, the
  // second refuses that repeat, and then the call is stored: two sends, one `setItem`.
  for (let times = 0; times < 2; times++)
    sent.mock.lastCall?.[1]?.(new MethodError(TRY_LATER, "Go on later."));
  await says("This one is kept on your device");
  expect(sent).toHaveBeenCalledTimes(2);
  expect(setItem).toHaveBeenCalledExactlyOnceWith(
    expect.anything(),
    expect.objectContaining({ methodName: scanMethod.name }),
  );
  expect(setLead).toHaveBeenLastCalledWith(null);
  sent.mockRestore();
  vi.stubGlobal("methodsStore", undefined);
});

test("a session that an exhibitor checks in to by its code is none of their badges: they may leave it again at once", async () => {
  await site.signInAs("staff");
  const known = vi.spyOn(getCollection(C.MEETINGS), "findOne");
  // Only the session's id finds a meeting, so the first code is taken for a session and the
  // member's id for a badge.
  known.mockImplementation((id) => (id === meetingId ? new Meeting({ _id: meetingId }) : undefined));
  const sent = vi.spyOn(scanMethod, "call").mockReturnValue(undefined);
  const terms = { staffOrganizationId: organizationId };
  for (const code of [meetingId, people.member.userId]) await scan([code], terms);
  // The arguments really sent decide whether a call counts as one of badges: false for the
  // session, true for the person.
  expect(sent.mock.calls.map(([made]) => isOfBadges(scanMethod.name, made))).toEqual([false, true]);
  sent.mockRestore();
  known.mockRestore();
});

test("somebody who is let in without a connection is told once", async () => {
  await site.signInAs("staff");
  setOnline(false);
  isOnline({ reactive: true });
  const { personId } = people.member;
  const person = { isCheckIn: true, personId, personFullName: "Bea", decoded: "badge" } as const;
  const answer = {
    ...person,
    isFastScan: true,
    fastScanMessage: "Bea is let in.",
    pathToRedirect: false,
  } as const;
  const sent = vi.spyOn(scanMethod, "call").mockReturnValue(answer);
  // The spy is set before the page opens with this store. The `dispatch` taken out at the top of
  // the file is still the original and is not recorded here.
  const shown = vi.spyOn(store, "dispatch");
  const { draw, page, close: leave } = openPage(store);
  const checkIn = { ...person, isMissingMembership: true, isMeetingOverCapacity: false } as const;
  const styleName = () => ({ className: "" });
  draw(
    createElement(CheckIn, {
      checkIn,
      setCheckIn,
      styleName,
      meetingIdToCheckIn: meetingId,
      onNext: () => {},
    }),
  );
  page.querySelector("button")?.click();
  await says(answer.fastScanMessage);
  // The connection is back.
  shown.mockClear();
  // The same answer comes once more, now through the callback. It was already shown after the
  // click, so nothing may be dispatched.
  sent.mock.lastCall?.[1]?.(undefined, answer);
  expect(shown).not.toHaveBeenCalled();
  shown.mockRestore();
  leave();
  sent.mockRestore();
  setOnline(true);
  isOnline({ reactive: true });
});

test("the list of whom somebody wants to meet, and filters of lists, tell what became of a change", async () => {
  await site.signInAs("member");
  const request = { dispatch, requesteeFullName: "Ada", isConnected: true };
  const requesterId = people.member.personId;
  const wanted = { requesterId, requesteeId: people.otherMember.personId, communityId };
  const sent = vi.spyOn(wantToMeetCreate, "call");
  // The second press comes before the server has answered the first. The requestee's id is still
  // marked as under way, so the call returns early.
  for (let press = 0; press < 2; press++) callCreateWantToMeetMethod({ ...request, ...wanted });
  expect(sent).toHaveBeenCalledOnce();
  await says("Ada has been added to your want to meet list.");
  const [{ _id }] = await site.find(C.WANT_TO_MEET);
  // Without a connection the success message comes at once, although the request does reach the
  // server here. The later answer stays silent because success is told only once.
  callRemoveWantToMeetMethod({ ...request, _id, isConnected: false });
  await says("Your changes have been stashed");
  await vi.waitFor(async () => expect(await site.find(C.WANT_TO_MEET)).toEqual([]));
  // The member asks in the name of a staff member, which the server refuses; its reason is shown
  // as a warning.
  callCreateWantToMeetMethod({ ...request, ...wanted, requesterId: people.staff.personId });
  await says("not allowed");

  const widget = { _id: "widgetWidget23456" };
  const save = saveListFilterDispatcher("people", widget, undefined, undefined, dispatch);
  // The promise rejects with undefined because the message on the page has already told what went
  // wrong.
  await expect(save({ name: "Cooks" })).rejects.toBeUndefined();
  await says("Something wrong just happened");
  await site.signInAs("administrator");
  expect(await save({ name: "Cooks" })).toMatchObject({ name: "Cooks", widgetConfigIds: [widget._id] });
  await says("Your filter was created");
  unsetListFilterAction(widget, undefined, undefined, dispatch);
  await says("Your filter was unset");
  // Unsetting takes the widget off the filter but keeps the filter itself. The message above is
  // awaited first, so the change has been made by now.
  expect(await site.find(C.FILTERS)).toMatchObject([{ widgetConfigIds: [] }]);
});

/*
 * Follows flashes from a dispatched action to the two lists in the store and to the notices on the
 * page. Each test makes its own store, but the page and the cookie scope are shared, so the tests
 * that compare the whole page close their notices and wait until none is left. The lists and the
 * screen are checked apart, since a notice can leave the screen while its flash stays listed.
 */
import rootReducer from "imports/ui/reducers/app";
import { close, FLASH_OPEN, job, show, showFlashNotification } from "korvessa-ui/actions/flashes";
import { dressKit } from "korvessa-ui/components/shared/kit/dress-kit";
import { styleContextFor } from "korvessa-styles/styles/testing";
import type { AppDispatch } from "korvessa-ui/store-state";
import { FLASH_INFO, FLASH_SUCCESS, FLASH_WARNING } from "korvessa-utilities/constants/flashes";
import { removeCookieScope, setCookieScope } from "korvessa-utilities/lib/scope/client-scope";
import { applyMiddleware, createStore } from "korvessa-vendor/redux";
import { thunk } from "korvessa-vendor/redux-thunk";
import "korvessa-ui/notifications/screen-notices";
import { afterEach, beforeEach, expect, test, vi } from "vitest";

function openStore() {
  const store = createStore(rootReducer, applyMiddleware(thunk));
  const dispatch: AppDispatch = store.dispatch;
  const list = (name: "flashes" | "clearedFlashes") =>
    store
      .getState()
      .flashes.get(name)
      .toArray()
      .map(({ id, jobId }) => (jobId ? `${id}/${jobId}` : id));
  return { dispatch, lists: () => [list("flashes"), list("clearedFlashes")] };
}

const notices = (): string[] =>
  Array.from(document.querySelectorAll(".notice"), (notice) => notice.textContent ?? "");

// The clock still runs along with real time, so zero timeouts go off by themselves, and a test can
// leap ahead as well.
beforeEach(() => void vi.useFakeTimers({ shouldAdvanceTime: true }));
afterEach(() => void vi.useRealTimers());

test("the screen shows one notice for each id, with the latest text, until it is closed", async () => {
  const { dispatch } = openStore();
  const onClose = vi.fn();
  dispatch(show("First", FLASH_SUCCESS, "one", false, 0));
  dispatch(show("", FLASH_WARNING, "two", false, 0, undefined, undefined, undefined, false, onClose));
  // The same id again changes the text in place: "Second" stands before the warning, which was
  // opened after "First". The warning was given no text and shows a general one.
  dispatch(show("Second", FLASH_SUCCESS, "one", false, 0));
  await vi.waitFor(() => expect(notices()).toEqual(["Second", "WarningAn error has occurred."]));
  document.querySelectorAll<HTMLElement>(".notice-close")[1]?.click();
  expect(onClose).toHaveBeenCalledOnce();
  dispatch(close("one"));
  await vi.waitFor(() => expect(notices()).toEqual([]));
});

test("a click on a notice is one on what it says", async () => {
  const { dispatch } = openStore();
  const onClick = vi.fn();
  dispatch(show("Ready", FLASH_SUCCESS, "ready", false, 0, undefined, undefined, onClick));
  await vi.waitFor(() => expect(notices()).toEqual(["Ready"]));
  document.querySelector<HTMLElement>(".notice .notification-card_title")?.click();
  expect(onClick).toHaveBeenCalledOnce();
  dispatch(close("ready"));
  await vi.waitFor(() => expect(notices()).toEqual([]));
});

test("what is said before the page has its look hides nothing that is said later", async () => {
  const { dispatch } = openStore();
  dispatch(show("Early", FLASH_SUCCESS, "early", false, 0));
  await vi.waitFor(() => expect(notices()).toEqual(["Early"]));
  // With duration 0 the first notice is still open when the look arrives, and the second has to
  // show beside it.
  dressKit(styleContextFor(undefined));
  dispatch(show("Late", FLASH_SUCCESS, "late", false, 0));
  await vi.waitFor(() => expect(notices()).toEqual(["Early", "Late"]));
  for (const id of ["early", "late"]) dispatch(close(id));
  await vi.waitFor(() => expect(notices()).toEqual([]));
});

test("a flash stays listed for its time, or until something closes it", () => {
  const { dispatch, lists } = openStore();
  dispatch(show("Saved", FLASH_SUCCESS, "saved"));
  dispatch(show("Short", FLASH_WARNING, "short", false, 1000));
  dispatch(show("Working", FLASH_INFO, "info"));
  dispatch(show("Kept", FLASH_SUCCESS, "kept", false, 0));
  // "Short" is cleared at its 1000 ms. After 7500 ms in all "Saved", which named no time, is
  // cleared too, while the info flash and the one with 0 stay.
  vi.advanceTimersByTime(1000);
  expect(lists()).toEqual([["saved", "info", "kept"], ["short"]]);
  vi.advanceTimersByTime(6500);
  expect(lists()).toEqual([
    ["info", "kept"],
    ["short", "saved"],
  ]);
  dispatch(close("unknown"));
  dispatch(close("kept"));
  expect(lists()).toEqual([["info"], ["short", "saved", "kept"]]);
});

test("what is for information leaves the screen by itself, unless it waits for a result", async () => {
  const { dispatch } = openStore();
  dispatch(show("You are on the wait list", FLASH_INFO, "info"));
  dispatch(show("Your export is being generated", FLASH_INFO, "export", false, 0));
  await vi.waitFor(() => expect(notices().join()).toContain("wait list"));
  // Twice the five seconds that screen-notices gives a flash without a duration; 0 keeps the
  // notice of the export open.
  vi.advanceTimersByTime(10_000);
  await vi.waitFor(() => expect(notices().join()).not.toContain("wait list"));
  expect(notices().join()).toContain("being generated");
  dispatch(close("export"));
});

test("a flash is listed once, and can be tied to a job before it opens", () => {
  const { dispatch, lists } = openStore();
  // Two jobs and two shows under one id end as a single entry, tied to the job named last.
  dispatch(job("export", "job1"));
  dispatch(show("Exporting", FLASH_INFO, "export"));
  dispatch(show("Exporting more", FLASH_INFO, "export"));
  dispatch(job("export", "job2"));
  dispatch({ type: FLASH_OPEN });
  expect(lists()).toEqual([["export/job2"], []]);
});

test("a notification is flashed within a community alone", () => {
  const { dispatch, lists } = openStore();
  removeCookieScope();
  dispatch(showFlashNotification({ message: "Nowhere", id: "nowhere" }));
  // This one names its community itself, so it needs no scope. The bare messages depend on the
  // cookie, and only the one sent after it is set gets listed.
  dispatch(
    showFlashNotification({ notification: { _id: "n1", communityId: "c1", title: "Of its community" } }),
  );
  setCookieScope({ communityId: "c1" });
  dispatch(showFlashNotification({ message: "Here", id: "here" }));
  removeCookieScope();
  expect(lists()).toEqual([["n1", "here"], []]);
});

test("a test run has time to see a flash", () => {
  vi.stubGlobal("isTest", true);
  const { dispatch, lists } = openStore();
  dispatch(show("Slow", FLASH_SUCCESS, "slow", false, 3000));
  // The 3000 ms asked for become 15,000 under isTest: still listed one millisecond before, cleared
  // on it.
  vi.advanceTimersByTime(14_999);
  expect(lists()).toEqual([["slow"], []]);
  vi.advanceTimersByTime(1);
  expect(lists()).toEqual([[], ["slow"]]);
  vi.unstubAllGlobals();
});

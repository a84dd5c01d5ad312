/*
 * Plays two visits with an outdated browser and follows both the notice and the time kept in local
 * storage. The first begins on the check page, where nothing may run, and moves on to a page where
 * the warning appears. The second shows that the check runs again without a word.
 */
import store from "imports/ui/store";
import { SystemCheckNotifier } from "korvessa-ui/components/system-check/system-check-notifier";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { browserHistory } from "korvessa-ui/router/history";
import { openPage, settle } from "korvessa-ui/testing";
import { setCookieScope } from "korvessa-utilities/lib/scope/client-scope";
import "korvessa-ui/notifications/screen-notices";
import { expect, test, vi } from "vitest";

const WARNING = "System Check Warning";

/** Visits a page and clicks somewhere. Answers what ends the visit. */
function visit(path: string): () => void {
  settle(() => browserHistory.push(path));
  const { draw, close } = openPage(store);
  draw(<SystemCheckNotifier />);
  // Comes after drawing, because the notifier starts to listen for the click only once it is
  // mounted.
  settle(() => document.body.click());
  return close;
}

const lastRun = () => localStorage.getItem("systemCheck");

test("a browser with faults is told so once, after a click and outside of the page that checks it", async () => {
  setCookieScope({ communityId: "community234567890" });
  const Router = withAppRouter({ store })(() => null);
  const { draw } = openPage(store);
  draw(<Router />);
  // No browser that the application is built for.
  vi.spyOn(navigator, "userAgent", "get").mockReturnValue("Mozilla/5.0 Firefox/3.0");
  const leave = visit("/account/system-check");
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(lastRun()).toBeNull();
  // No second click is needed: the first one already counted, and only the path held the check
  // back.
  settle(() => browserHistory.push("/people"));
  await vi.waitFor(() => expect(document.body.textContent).toContain(WARNING));
  const first = lastRun();
  // A missing entry makes the parsing throw, and an unreadable date gives NaN, which fails the
  // comparison.
  expect(Date.parse(JSON.parse(first ?? ""))).toBeGreaterThan(0);
  const review = [...document.querySelectorAll("button")].find(({ textContent }) => textContent === "Review");
  settle(() => review?.click());
  expect(location.pathname + location.search).toBe("/system-check?run");
  await vi.waitFor(() => expect(document.body.textContent).not.toContain(WARNING));
  leave();

  const leaveAgain = visit("/people");
  // A changed time is the sign that the second run is over; only then does the absence of a
  // warning prove anything.
  await vi.waitFor(() => expect(lastRun()).not.toBe(first));
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(document.body.textContent).not.toContain(WARNING);
  leaveAgain();
});

/*
 * Checks that the address and the open tab agree in both directions. An address that names no tab
 * shows the first one, and a choice writes the tab's key into the address without adding to the
 * history.
 */
import store from "imports/ui/store";
import { RoutedTabs } from "korvessa-ui/components/shared/routed-tabs";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { browserHistory } from "korvessa-ui/router/history";
import { openPage, settle } from "korvessa-ui/testing";
import { afterAll, expect, test, vi } from "vitest";

/** The emulated page has no sizes that could change. */
vi.stubGlobal(
  "ResizeObserver",
  class {
    observe() {}
    unobserve() {}
    disconnect() {}
  },
);

const { page, draw, close } = openPage(store);
afterAll(close);

const tabs = {
  notes: { key: "notes", label: "Notes", component: () => <p>All notes</p> },
  leads: { key: "leads", label: "Leads", component: () => <p>All leads</p> },
};

test("the address says which tab is open, and follows when another one is chosen", async () => {
  const Router = withAppRouter({ store })(() => null);
  browserHistory.push("/booths/acme");
  // Taken after the push, so that only entries added by the choices themselves could make the last
  // comparison fail.
  const { length } = history;
  draw(
    <>
      <Router />
      <RoutedTabs tabs={tabs} />
    </>,
  );
  const shown = () => page.querySelector("p")?.textContent;
  const choose = (label: string) =>
    settle(() =>
      [...page.querySelectorAll<HTMLElement>("[role=tab]")].find((tab) => tab.textContent === label)?.click(),
    );
  // The tabs are loaded lazily, so their first content has to be waited for; later clicks can be
  // checked at once.
  await vi.waitFor(() => expect(shown()).toBe("All notes"));
  choose("Leads");
  expect([location.pathname, shown()]).toEqual(["/booths/acme/leads", "All leads"]);
  choose("Notes");
  // The key of the earlier tab is replaced, not followed by the new one.
  expect([location.pathname, shown(), history.length]).toEqual(["/booths/acme/notes", "All notes", length]);
});

/*
 * Draws the pages that readers get instead of the one they asked for. The first test puts an event
 * into the collection, points the store at it, sets whether somebody is logged in, and then reads
 * text and link from the drawn page. The second calls the error handler directly and looks at the
 * document.
 */
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import "korvessa-collections/collections/communities/communities";
import { getCollection } from "korvessa-platform/collection/registry";
import PermissionDenied from "korvessa-ui/components/shared/errors/permission-denied";
import { onScopeNotFoundError } from "korvessa-ui/components/shared/errors/renderers";
import { openPage, settle } from "korvessa-ui/testing";
import { expect, test } from "vitest";

openCache();
const event = { accountId: "account", name: "Fair", domain: "fair.example" };
/**
 * The custom strategy together with an address leads to the event's own link, with its own label.
 */
const elsewhere = {
  ...event,
  isSsoEnabled: true,
  ssoStrategy: "CUSTOM",
  signInUrl: "https://members.example/in",
  signInLabel: "Club members",
};

test.each([
  ["a visitor", event, false, "you must be signed in", "Log In", "/login"],
  [
    "a visitor where the event says it itself",
    { ...event, signInRequiredMessage: "Members only" },
    false,
    "Members only",
    "Log In",
    "/login",
  ],
  [
    "a visitor whose event signs in elsewhere",
    elsewhere,
    false,
    "signed in",
    "Club members",
    "https://members.example/in?return_url=",
  ],
  ["a member", event, true, "do not have permission", "Home", "/"],
])(
  "%s who may not see a page is told why, and where to go on",
  (who, community, loggedIn, text, label, address) => {
    // An id of its own for each case, as all of them insert into the same table.
    const communityId = `of ${who}`;
    getCollection("communities").table.insert({ _id: communityId, ...community });
    settle(() => {
      store.dispatch({ type: "AUTH_SET_SCOPE", payload: { communityId } });
      store.dispatch({ type: "AUTH_INIT", payload: { loggedIn } });
    });
    const { page, draw, close } = openPage(store);
    draw(<PermissionDenied />);
    expect(page.textContent).toContain(text);
    const link = page.querySelector("a.button");
    // Cut to the length of the expected address, because what follows "return_url=" depends on the
    // page that is open.
    expect([link?.textContent, link?.getAttribute("href")?.slice(0, address.length)]).toEqual([
      label,
      address,
    ]);
    close();
  },
);

test("whoever has a page of an event open when it is removed sees that it is gone", () => {
  // Begins as a running page does here: the app is shown and the static part hidden.
  document.body.innerHTML =
    '<div id="static-app" style="display: none"></div><div id="app" style="display: block"></div>';
  settle(() => onScopeNotFoundError().options.onError?.("extraInitialData", { error: "scope-not-found" }));
  const app = document.getElementById("app");
  // The message must stand in the app element itself, and that must still be visible.
  expect([app?.textContent, app?.style.display]).toEqual([
    expect.stringContaining("Site not found"),
    "block",
  ]);
});

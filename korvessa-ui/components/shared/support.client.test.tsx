/*
 * Draws the support button and the sign-in control on a test page with the real store, and checks
 * what markup they give and what a click on them does. Communities are inserted into the client's
 * collection and read back, so that the components get real models. The page is shared by all
 * tests and closed after the last one. The order of the tests matters, since the help desk test
 * clicks the button that the table before it drew last.
 */
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import { CommunitiesCollection } from "korvessa-collections/collections/communities/communities";
import { offerLogins } from "korvessa-platform/accounts/client";
import { settings } from "korvessa-platform/settings";
import { SupportButton } from "korvessa-ui/components/shared/support-button";
import { SingleSignOnStrategyDecider } from "korvessa-ui/components/signin/sso-strategy-signin";
import { presentAddress } from "korvessa-ui/composers/return-to-aware/present-address";
import { CommunityContext } from "korvessa-ui/contexts/community";
import { openPage, settle } from "korvessa-ui/testing";
import "korvessa-ui/notifications/screen-notices";
import { afterAll, expect, test, vi } from "vitest";

openCache();
const { page, draw, close } = openPage(store);
afterAll(close);

/**
 * Gives each stored community an _id of its own, as all tests insert into the same collection.
 */
let count = 0;
function storeCommunity(fields: object) {
  const _id = `community23456789${count++}`;
  CommunitiesCollection.table.insert({ _id, domain: "fair.example", ...fields });
  const community = CommunitiesCollection.findOne(_id);
  if (!community) throw new Error("The community is not there");
  return community;
}

const supportLink = "https://help.example/";

// Each row holds the community's fields, the attributes expected on the link, and optionally the
// configured addresses. An expectation of undefined means that no link may be there.
test.each([
  [{ supportLink, hideSupportLink: true }, undefined],
  [{ supportLink }, { href: supportLink }],
  [
    { supportLink, openInNewTab: true },
    { href: supportLink, target: "_blank", rel: "noopener" },
  ],
  [{}, undefined],
  [{}, { role: "button", tabindex: "0" }, { support: "https://desk.example/" }],
])("an event with %o offers %o", (fields, expected, addresses: object = {}) => {
  // Replaces the addresses as a whole, so a row without any does not inherit those of an earlier
  // one. Those of the last row stay set for the next test.
  Object.assign(settings.public, { addresses });
  draw(
    <CommunityContext value={{ community: storeCommunity(fields) }}>
      <SupportButton label="Support" className="c" />
    </CommunityContext>,
  );
  const link = page.querySelector("a");
  // All attributes are compared, not just the expected ones, so a stray target or rel fails the
  // test too.
  const attributes =
    link && Object.fromEntries(Array.from(link.attributes, ({ name, value }) => [name, value]));
  expect(attributes).toEqual(expected ? { class: "c", ...expected } : null);
});

test("the help desk opens with questions that attendees ask, or its own page does", () => {
  // Nothing is drawn here: the link is the one left by the last row above, which has a support
  // address but no supportLink.
  const open = vi.spyOn(window, "open").mockReturnValue(null);
  const click = () => settle(() => page.querySelector("a")?.click());
  click();
  expect(open).toHaveBeenCalledExactlyOnceWith("/support", "_blank", "noopener");
  // Set after the first click, so the same button has to notice the widget when it is clicked.
  globalThis.zE = vi.fn();
  click();
  expect(vi.mocked(globalThis.zE).mock.calls).toEqual([
    ["webWidget", "open", undefined],
    ["webWidget", "show", undefined],
    ["webWidget", "helpCenter:setSuggestions", { labels: ["Attendee FAQ"] }],
  ]);
  globalThis.zE = undefined;
  open.mockRestore();
});

const custom = { ssoStrategy: "CUSTOM", signInUrl: "https://sso.example/in" };

test.each([
  [{ ...custom, isSingleSignOnEnabled: true, signInLabel: "Members" }, "A", "Members"],
  [{ ssoStrategy: "CUSTOM", isSingleSignOnEnabled: true }, undefined, undefined],
  [{ ssoStrategy: "AZURE_AD", isSingleSignOnEnabled: true }, "BUTTON", "Sign In"],
  [{ ...custom, isSingleSignOnEnabled: false }, undefined, undefined],
])("who signs in at %o gets %s %s", async (fields, tag, label) => {
  // The model answers this through a method, so the value is taken out of the stored fields and
  // mocked on the instance.
  const { isSingleSignOnEnabled, ...stored } = fields;
  const community = storeCommunity(stored);
  vi.spyOn(community, "isSingleSignOnEnabled").mockReturnValue(isSingleSignOnEnabled);
  // Fails on purpose, so that the notice checked at the end has to appear.
  const logIn = vi.fn(() => Promise.reject(new Error("No connection")));
  offerLogins(logIn);
  vi.spyOn(console, "error").mockReturnValue();
  draw(<SingleSignOnStrategyDecider isPrompt community={community} styles={{ className: "c" }} />);
  const control = page.querySelector<HTMLElement>(".c[data-cy=sign-in]");
  expect([control?.tagName, control?.textContent]).toEqual([tag, label]);
  if (tag === "A") expect(control?.getAttribute("href")).toMatch(/^https:\/\/sso\.example\/in\?return_url=/);
  // Only the button starts a login from here; the link was checked by its address, and the other
  // rows show no control.
  if (tag !== "BUTTON") return;
  settle(() => control?.click());
  const redirectUrl = presentAddress();
  expect(logIn).toHaveBeenCalledExactlyOnceWith("loginWithAzureAd", {
    config: expect.anything(),
    redirectUrl,
  });
  // The rejection is handled after the click has returned, so the notice has to be waited for.
  await vi.waitFor(() => expect(document.body.textContent).toContain("could not be opened"));
});

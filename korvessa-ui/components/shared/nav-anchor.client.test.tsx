/*
 * Checks against a test site that links of a menu carry the signed-in member's data, in plain or
 * encrypted form. The site, the page and the router are set up once for the file, and the test
 * then changes records and waits for the links to follow.
 */
import { routes } from "imports/routes/routes";
import store from "imports/ui/store";
import { NavAnchor } from "korvessa-ui/components/shared/nav-anchor";
import { withAppRouter } from "korvessa-ui/composers/with-app-router/with-app-router";
import { visitSite } from "korvessa-ui/hooks/testing/event-site";
import { eventually, openPage } from "korvessa-ui/testing";
import { COLLECTIONS_NAMES as C } from "korvessa-utilities/constants/collections-names";
import { subscribe } from "korvessa-utilities/lib/ddp/subscribe";
import { afterAll, expect, test } from "vitest";

const site = await visitSite();
const { communityId, people } = site;
const { personId, profileId } = people.member;
const { page, draw, close } = openPage(store);
// The page is closed before the site it reads from is left.
afterAll(() => {
  close();
  return site.leave();
});
const Router = withAppRouter({ routes, store })(() => null);
draw(<Router />);
subscribe("extraInitialData", {});

test("a link of a menu takes the member's data along, encrypted where it says so", async () => {
  await site.change(C.PEOPLE_PROFILES, profileId, { firstName: "Ada" });
  // The community allows encryption for both links, yet only the one with `shouldEncrypt` may use
  // it.
  await site.change(C.COMMUNITIES, communityId, {
    tokenEncryptionEnabled: true,
    tokenEncryptionKey: "shared",
  });
  await site.signInAs("member");
  const address = (shouldEncrypt: boolean): URL => {
    const link = page.querySelector(`.${shouldEncrypt ? "secret" : "open"}`);
    // A link not drawn yet gives an address without a query, so the expectation fails and is tried
    // again.
    return new URL(link?.getAttribute("href") ?? "missing:");
  };
  const getPath = () => "https://shop.example/?id={personId}&name={personFirstName}";
  draw(
    <>
      <NavAnchor className="open" link={{ getPath }} />
      <NavAnchor className="secret" link={{ getPath, shouldEncrypt: true }} />
    </>,
  );
  await eventually(() => expect(address(false).search).toBe(`?id=${personId}&name=Ada`));
  // Only the start of the encrypted name is compared. The id stays readable even in this link.
  await eventually(() => expect(address(true).searchParams.get("name")).toMatch(/^U2FsdGVkX1/));
  expect(address(true).searchParams.get("id")).toBe(personId);
});

/*
 * Draws one mapped place and one that has just a name, and checks that the text comes first and
 * the link later.
 */
import { PlaceName } from "korvessa-ui/containers/maps/place-name";
import { visitWithPage } from "korvessa-ui/containers/testing/member";
import { expect, test, vi } from "vitest";

const { id, signInAs, page: site } = await visitWithPage();

test("the name of a room leads to the map that shows it, and is there before", async () => {
  await signInAs("A");
  const hall = { _id: id("hall"), name: "Hall", communityId: id("communityId"), isMapped: true };
  site.draw(
    <>
      <PlaceName location={hall} /> <PlaceName location={{ name: "Online" }} />
    </>,
  );
  expect(site.page.textContent).toBe("Hall Online");
  const address = `/maps#/?mapId=${id("plan")}&mapLocationIds[0]=${id("hall")}`;
  // The link needs the map's feature, which may arrive after the first drawing, so it is waited
  // for; the text must be the same before and after.
  await vi.waitFor(() => expect(site.page.querySelector("a")?.getAttribute("href")).toBe(address));
  expect(site.page.textContent).toBe("Hall Online");
});

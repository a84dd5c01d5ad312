/*
 * Draws the widgets page for a known community that has no stored page while the connection is
 * off, and expects the notice about the lost connection.
 */
import WidgetsPage from "imports/routes/widgets-page";
import store from "imports/ui/store";
import "korvessa-collections/collections";
import { Cache } from "korvessa-platform/cache/cache";
import { getCollection } from "korvessa-platform/collection/registry";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { OfflineContext } from "korvessa-ui/contexts/offline";
import { openPage } from "korvessa-ui/testing";
import { keepPreloaded } from "korvessa-utilities/lib/fast-methods/preloaded";
import { setOnline } from "korvessa-utilities/lib/offline/offline";
import { expect, test } from "vitest";

test("who has lost the connection before the device has kept anything is told so", () => {
  keepDocumentsIn(new Cache());
  // Only the community is preloaded, with its offline feature switched on; no pages or widgets are
  // there to draw.
  keepPreloaded({ communities: [{ _id: "c1", accountId: "a1", name: "Fair", features: ["OFFLINE"] }] });
  // Has to come before drawing, so that the first render already finds the connection gone.
  setOnline(false);
  const community = getCollection("communities").findOne("c1");
  // Stops with a clear message if preloading failed, and narrows the type for the props below.
  if (!community) throw new Error("The event has not arrived");
  const { draw, close } = openPage(store);
  // The same props that useStoredPage hands over, here with no page found.
  const place = { community, page: undefined, layoutId: "layout", pathname: "/", active: undefined };
  draw(
    <OfflineContext value={false}>
      <WidgetsPage {...place} routeParams={{}} />
    </OfflineContext>,
  );
  expect(document.body.textContent).toContain("The connection to the event is blocked or lost");
  close();
});

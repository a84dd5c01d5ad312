/*
 * Renders the QR code widget through the general Show component, with records put directly into
 * the local collections and the server method replaced by a fixed answer. It then waits until the
 * picture is the one drawn in the page.
 */
import { openCache } from "imports/startup/client/open-cache";
import { setScope } from "imports/ui/actions/auth";
import store from "imports/ui/store";
import "korvessa-collections/collections";
import { defaultConnection } from "korvessa-platform/client/default";
import type { Fields } from "korvessa-platform/ejson";
import { getCollection } from "korvessa-platform/collection/registry";
import "korvessa-ui/containers/widgets/frames";
import { Show } from "korvessa-ui/containers/widgets/show";
import { CustomIntlProvider } from "korvessa-ui/i18n/custom-intl-provider";
import { eventually, openPage } from "korvessa-ui/testing";
import { expect, test, vi } from "vitest";

const data = { qrCodeUrl: "/qr-codes/hangs" };
const call = async () => data;
// Vitest hoists this above the imports, but call and data are read only when useMethod runs during
// rendering, by which time both are set. Sharing one call also keeps the widget's effect from
// running again on each render.
vi.mock("korvessa-ui/hooks/use-method", () => ({ useMethod: () => ({ call, data }) }));

openCache();
const { page, draw } = openPage(store);

test("one's own code is there also where the server's answer arrives, and its picture does not", async () => {
  const communityId = "community";
  const put = (collection: string, _id: string, fields: Fields) =>
    getCollection(collection).table.insert({ _id, communityId, updatedAt: new Date(1), ...fields });
  put("communities", communityId, { theme: "GREENCON" });
  put("pages", "page", { systemPageType: "MY_QR_CODE" });
  put("widgetConfigs", "code", { widgetType: "MyQrCode" });
  store.dispatch(setScope({ communityId }));
  // Must precede draw: the widget reads the user id in its effect, and without one it draws no
  // code.
  vi.spyOn(defaultConnection(), "userId").mockReturnValue("me");
  draw(
    <CustomIntlProvider>
      <Show widgetConfigId="code" page={getCollection("pages").findOne("page")} />
    </CustomIntlProvider>,
  );
  await eventually(() => expect(page.querySelector("img")?.src).toMatch(/^data:image\/svg/));
});

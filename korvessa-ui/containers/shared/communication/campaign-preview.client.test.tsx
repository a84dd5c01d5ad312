/*
 * Checks what a campaign's preview shows as an e-mail, as a card in the app and as a notification
 * on a phone, and that head and preview agree on which text was sent. The records go straight into
 * the local tables, and subscriptions are replaced by a stub. All tests draw into one page, where
 * each drawing takes the place of the one before.
 */
import { openCache } from "imports/startup/client/open-cache";
import { setScope } from "imports/ui/actions/auth";
import store from "imports/ui/store";
import "korvessa-collections/collections";
import { getCollection } from "korvessa-platform/collection/registry";
import { CampaignHeaderView } from "korvessa-ui/components/communication/campaign-header";
import { styleNameDefault } from "korvessa-ui/composers/style-names/style-name-default";
import { CampaignPreviewWithSentContent } from "korvessa-ui/containers/shared/communication/campaign-preview-with-sent-content";
import { CampaignPreview } from "korvessa-ui/containers/shared/communication/campaign-preview";
import type { CampaignPreviewProps } from "korvessa-ui/containers/shared/communication/campaign-preview";
import { CustomIntlProvider } from "korvessa-ui/i18n/custom-intl-provider";
import { openPage, settle } from "korvessa-ui/testing";
import { expect, test, vi } from "vitest";

// Vitest moves this call above the imports, so the modules loaded there get the stub. Every
// subscription counts as ready at once. The stub has `ready` and nothing else, so code that asks a
// subscription for more needs it added here.
vi.mock("korvessa-utilities/lib/ddp/subscribe", () => ({ subscribe: () => ({ ready: () => true }) }));
openCache();
const communityId = "community";
/**
 * `fields` is spread last, so a record may bring its own `communityId` or `updatedAt`.
 */
const put = (name: string, _id: string, fields: object) =>
  getCollection(name).table.insert({ _id, communityId, updatedAt: new Date(1), ...fields });
// `globalStyleSettingId` names the style setting inserted next, so both have to keep the id "all".
put("communities", communityId, { name: "Spring & Fair", theme: "GREENCON", globalStyleSettingId: "all" });
put("styleSettings", "all", { type: "Global", styles: {}, theme: {} });
put("widgetConfigs", "notifications", { widgetType: "Notifications" });
store.dispatch(setScope({ communityId }));

const { page, draw } = openPage(store);
const show = (props: CampaignPreviewProps) =>
  draw(
    <CustomIntlProvider>
      <CampaignPreview {...props} />
    </CustomIntlProvider>,
  );
/**
 * The image is a string of JSON with a `url` in it, not an object.
 */
const picture = { shortFormImage: '{"url":"https://pictures.example/a.png"}' };

test("the long form is an e-mail under its subject", async () => {
  show({
    modality: "long-form",
    longFormSubject: "Fish &amp; chips",
    longFormContent: "<p>At <b>noon</b></p>",
  });
  // The subject arrives with `&amp;` and is shown with a plain `&`. The content is drawn as
  // markup, which is why a `b` element can be found below.
  await vi.waitFor(() => expect(page.querySelector("h2")?.textContent).toBe("Subject: Fish & chips"));
  expect(page.querySelector("b")?.textContent).toBe("noon");
  // Nothing is left of the first drawing: without subject and content only the label remains.
  show({ modality: "long-form" });
  expect(page.textContent).toBe("Subject: ");
});

test("the page of a message that went out as a mail too has the subject of the text below it", async () => {
  // The log holds two texts, and the bulletin's is the one expected in the head as well as in the
  // preview.
  const campaignRunLog = {
    sentEmailContent: { subject: "Welcome to the fair", content: "<p>All about it</p>" },
    sentBulletinContent: { subject: "Notice", content: "<p>Doors open at 8</p>" },
  };
  draw(
    <CustomIntlProvider>
      <CampaignHeaderView styleName={styleNameDefault} campaignRunLog={campaignRunLog} />
      <CampaignPreviewWithSentContent
        campaignRunLog={campaignRunLog}
        CustomPreview={({ campaignContent }) => <p>{campaignContent.content}</p>}
      />
    </CustomIntlProvider>,
  );
  // The custom preview puts the content in as text, so its tags appear literally behind the
  // subject from the head.
  await vi.waitFor(() => expect(page.textContent).toBe("Notice<p>Doors open at 8</p>"));
});

test("in the app the short form is a card with its picture, else its icon", async () => {
  const desktop = { modality: "short-form", previewMode: "desktop" };
  show({ ...desktop, ...picture, shortFormSubject: "Fish &amp; chips", shortFormCtaLabel: "Order" });
  await vi.waitFor(() => expect(page.textContent).toContain("Fish & chipsDummy descriptionOrder"));
  expect(page.querySelector(".notification-card_picture")).not.toBeNull();
  // This string is not JSON, so no picture comes of it and the bell is shown. The missing subject
  // gives "Dummy title".
  show({ ...desktop, shortFormImage: "no picture" });
  await vi.waitFor(() => expect(page.textContent).toContain("Dummy title"));
  expect(page.querySelector(".notification-card_icon .fa-bell")).not.toBeNull();
});

test("on a phone a tap opens it and shows what can be done", async () => {
  show({ modality: "short-form", previewMode: "mobile", ...picture, shortFormCtaLabel: "Order" });
  await vi.waitFor(() => expect(page.querySelector(".preview_notification-side-image")).not.toBeNull());
  // Until it is tapped, the notification keeps its action hidden and its picture small at the
  // side.
  expect(page.textContent).not.toContain("Order");
  // The expectations below do not wait, so the new drawing has to be there when `settle` returns.
  settle(() => page.querySelector<HTMLElement>(".preview_notification")?.click());
  expect(page.querySelector(".preview_notification-rich-image")).not.toBeNull();
  // The tap exchanges one picture for the other; the two are not shown together.
  expect(page.querySelector(".preview_notification-side-image")).toBeNull();
  expect(page.textContent).toContain("Order");
});

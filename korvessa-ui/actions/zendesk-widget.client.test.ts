/*
 * Checks that data set before the support widget exists is handed to it exactly once, when its
 * script has loaded.
 */
import { expect, test, vi } from "vitest";

// The module works out its script's address while being imported, so the setting must exist before
// the dynamic import below.
vi.hoisted(
  () => (globalThis.korvessaSettings = { public: { addresses: { supportWidget: "https://help.example/" } } }),
);
const { zendeskLoadWidget, zendeskWidgetSetPrefillData } = await import("korvessa-ui/actions/zendesk-widget");

test("the form is filled in although the page knows who asks before the widget is there", async () => {
  zendeskWidgetSetPrefillData({ name: "Ada", email: "ada@example.org", customFields: { siteName: "Forum" } });
  const isReady = new Promise<void>((resolve) => zendeskLoadWidget(resolve));
  const widget = vi.fn<(...given: unknown[]) => void>();
  globalThis.zE = widget;
  document.querySelector("#ze-snippet")?.dispatchEvent(new Event("load"));
  await isReady;
  const filledIn = { name: { value: "Ada" }, email: { value: "ada@example.org" } };
  expect(widget).toHaveBeenCalledExactlyOnceWith("webWidget", "prefill", expect.objectContaining(filledIn));
});

/*
 * Opens real notices with the app setting on and follows the focus: which element has it after a
 * notice opens, what the keys do there, and where Tab leads back to. All steps share one page and
 * its focus, so their order matters.
 */
import { expect, test, vi } from "vitest";

// isApp is a value fixed while the modules load, so the setting has to stand before the import
// below.
vi.hoisted(() => vi.stubGlobal("korvessaSettings", { public: { isApp: true } }));

const { open } = await import("korvessa-ui/notifications/screen-notices");

test("in the attendee app a notice is used by the keyboard, but takes it from nobody who types or uses what they have opened", async () => {
  const pressed: string[] = [];
  const show = async (id: string): Promise<HTMLElement> => {
    open(id, {
      id,
      message: id,
      onClick: () => pressed.push(`${id} clicked`),
      onClose: () => pressed.push(`${id} closed`),
    });
    return vi.waitFor(() => {
      const notice = Array.from(document.querySelectorAll<HTMLElement>(".notice")).find(({ textContent }) =>
        textContent?.includes(id),
      );
      const content = notice?.querySelector<HTMLElement>("[tabindex='0']");
      if (!content) throw new Error(`There is no notice ${id}`);
      expect(notice?.querySelector<HTMLElement>("button")?.tabIndex).toBe(-1);
      return content;
    });
  };
  const press = (element: Element | null, code: string) =>
    element?.dispatchEvent(new KeyboardEvent("keydown", { code, bubbles: true }));

  const first = await show("first");
  const second = await show("second");
  expect(document.activeElement).toBe(second);
  press(second, "Enter");
  press(first, "Space");
  press(first, "Escape");
  expect(pressed).toEqual(["second clicked", "first clicked", "first closed"]);

  const page = document.body.appendChild(document.createElement("div"));
  // The input counts as a field; the other three are busy because they share a parent with the
  // expanded button.
  page.innerHTML = `<input><div><p tabindex="-1"></p><button aria-expanded="true"></button><a href="/"></a></div>`;
  for (const busy of page.querySelectorAll<HTMLElement>("input, p, button, a")) {
    busy.focus();
    await show(`beside ${busy.localName}`);
    expect(document.activeElement).toBe(busy);
  }

  // jsdom lays nothing out and so gives no rects; one for each element lets them pass as drawn.
  const rects = Object.assign([new DOMRect()], { item: () => null });
  vi.spyOn(HTMLElement.prototype, "getClientRects").mockReturnValue(rects);
  const link = document.body.appendChild(document.createElement("button"));
  link.focus();
  const taking = await show("fourth");
  expect(document.activeElement).toBe(taking);
  // The fifth takes the focus from the fourth, which is itself a notice, so the remembered place
  // in the page stays the link, and Tab leads there from both.
  const last = await show("fifth");
  for (const notice of [taking, last]) {
    notice.focus();
    press(notice, "Tab");
    expect(document.activeElement).toBe(link);
  }
});

/*
 * Opens a one-entry menu twice on a shared page, closing it first by choosing the entry and then
 * with Escape. The callbacks tell what happened, so the order of the steps matters.
 */
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import { PopoverWithFocusTrap } from "korvessa-ui/components/meetings/popover-with-focus-trap";
import { openPage, settle } from "korvessa-ui/testing";
import { afterAll, expect, test, vi } from "vitest";

// The emulated page measures nothing.
vi.stubGlobal(
  "ResizeObserver",
  class {
    observe(): void {}
    unobserve(): void {}
    disconnect(): void {}
  },
);
openCache();
const { page, draw, close } = openPage(store);
afterAll(close);

test("an entry of the menu does its own work, then the menu closes; Escape closes it too", async () => {
  const remove = vi.fn();
  const onVisibilityChange = vi.fn();
  draw(
    <PopoverWithFocusTrap
      onVisibilityChange={onVisibilityChange}
      content={
        <ul id="menu">
          <li id="remove" onClick={remove}>
            Remove
          </li>
        </ul>
      }
    >
      <button type="button">More</button>
    </PopoverWithFocusTrap>,
  );
  // The first opening goes through the trigger's own click handler, later ones through the
  // pop-over. The wait is needed because the pop-over's code is loaded on first use.
  const open = async (): Promise<void> => {
    settle(() => page.querySelector("button")?.click());
    await vi.waitFor(() => expect(document.getElementById("menu")).not.toBeNull());
    expect(onVisibilityChange).toHaveBeenLastCalledWith(true);
  };
  await open();
  settle(() => document.getElementById("remove")?.click());
  expect(remove).toHaveBeenCalledOnce();
  expect(onVisibilityChange).toHaveBeenLastCalledWith(false);
  await open();
  // The key is sent to the document, where the component listens while the menu is open.
  settle(() => document.dispatchEvent(new KeyboardEvent("keydown", { key: "Escape" })));
  expect(onVisibilityChange).toHaveBeenLastCalledWith(false);
  // Still one call: Escape closes the menu without running the entry.
  expect(remove).toHaveBeenCalledOnce();
});

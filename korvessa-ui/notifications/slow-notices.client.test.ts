/*
 * Holds back the loading of the screen to see what becomes of openings and closings that are asked
 * for before it is there.
 */
import { closeNotice, openNotice } from "korvessa-ui/notifications/notices";
import { expect, test, vi } from "vitest";

const screen = vi.hoisted(() => ({ open: vi.fn(), close: vi.fn(), arrive: () => {} }));
vi.mock("korvessa-ui/notifications/screen-notices", async () => {
  await new Promise<void>((arrive) => (screen.arrive = arrive));
  return { open: screen.open, close: screen.close };
});

test("a notice whose time is over before it could be shown is shown for that time", async () => {
  openNotice("saved", { id: "saved", message: "Saved", duration: 5 });
  openNotice("working", { id: "working", message: "Working", duration: 0 });
  closeNotice("saved");
  closeNotice("working");
  // Lets the zero timeouts run first: the closing of "saved" is dropped for its duration of 5,
  // while "working", with 0, is closed once the screen has loaded.
  await new Promise((resolve) => setTimeout(resolve, 50));
  screen.arrive();
  await vi.waitFor(() => expect(screen.close.mock.calls).toEqual([["working"]]));
  expect(screen.open.mock.calls.map(([key]) => key)).toEqual(["saved", "working"]);
  // By now "saved" has been opened and is no longer waiting, so this closing goes through.
  closeNotice("saved");
  await vi.waitFor(() => expect(screen.close).toHaveBeenLastCalledWith("saved"));
});

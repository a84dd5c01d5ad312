/*
 * Checks, with a stubbed call that answers at once, that exportCalendar opens the file's path
 * under the page's own origin.
 */
import { expect, test, vi } from "vitest";
import { exportCalendar } from "korvessa-ui/components/meetings/controls/export-calendar";

const url = "https://harbour.example/calendar-files/sealed";
vi.mock("korvessa-utilities/lib/ddp/call", () => ({
  call: (_name: string, _argument: object, callback: (error: undefined, result: object) => void) =>
    callback(undefined, { url }),
}));

test("a browser takes the agenda's file from where it has the page, whatever the event's own address is", () => {
  // Returning a window makes the opening count as successful, so the fallback link is not used.
  const open = vi.spyOn(window, "open").mockReturnValue(window);
  exportCalendar({ myAgenda: true });
  expect(open).toHaveBeenCalledWith(`${location.origin}/calendar-files/sealed`, "_system");
});

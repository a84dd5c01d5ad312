/*
 * Checks when a ReactiveForm reports: after a pause, on leaving a field, on unmounting and on a
 * submit. The tests share one page and two mocks, so each begins with fake timers and ends with an
 * empty page, real timers and cleared mocks.
 */
import { ReactiveForm } from "korvessa-ui/components/forms/reactive-form";
import { controlsOf } from "korvessa-ui/components/forms/testing";
import { openPage, settle } from "korvessa-ui/testing";
import { afterAll, afterEach, beforeEach, expect, test, vi } from "vitest";

const { page, draw, close } = openPage();
const { write, leave } = controlsOf(page);
const onChange = vi.fn();
const onSubmit = vi.fn();

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  // The form goes first: a report that still waits is delivered on unmounting, and has to reach
  // the mocks before they are cleared.
  draw(null);
  vi.useRealTimers();
  vi.clearAllMocks();
});
afterAll(close);

const wait = (time: number) => settle(() => vi.advanceTimersByTime(time));
const isWaiting = () => page.querySelector("[role=status]") !== null;

const drawForm = (fireOnChange = false) =>
  draw(
    <ReactiveForm onChange={onChange} onSubmit={onSubmit} fireOnChange={fireOnChange}>
      <input />
      <button type="submit">Search</button>
    </ReactiveForm>,
  );

test("what is typed in one go is one report, after a pause", () => {
  drawForm(true);
  // Each wait ends 1 ms before the default pause of 500, and each new text starts it again: 1497
  // ms pass without a report.
  for (const text of ["a", "ab", "abc"]) {
    write("input", text);
    wait(499);
  }
  expect(isWaiting()).toBe(true);
  expect(onChange).not.toHaveBeenCalled();
  wait(1);
  expect(onChange).toHaveBeenCalledExactlyOnceWith("abc");
  expect(onSubmit).toHaveBeenCalledExactlyOnceWith();
  expect(isWaiting()).toBe(false);
});

test("without more it reports what stands in a field that is left, and nothing of buttons", () => {
  drawForm();
  write("input", "abc");
  // A button has no value to report, so no wait begins; with `fireOnChange` off, the typing before
  // it began none either.
  leave("button");
  expect(isWaiting()).toBe(false);
  leave("input");
  wait(500);
  expect(onChange).toHaveBeenCalledExactlyOnceWith("abc");
});

test("a report that still waits when the form goes is delivered; Enter submits at once", () => {
  drawForm(true);
  // It has to be cancelable, or `defaultPrevented` would stay false whatever the form does.
  const event = new Event("submit", { bubbles: true, cancelable: true });
  settle(() => page.querySelector("form")?.dispatchEvent(event));
  expect(onSubmit).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ type: "submit" }));
  expect(event.defaultPrevented).toBe(true);
  write("input", "abc");
  // Unmounting delivers the report at once; the 500 ms after it show that it does not come a
  // second time.
  draw(null);
  wait(500);
  expect(onChange).toHaveBeenCalledExactlyOnceWith("abc");
});

/*
 * Checks that `whenComplete` puts off sending a form until each hold taken by `holdForm` has ended
 * well, and that a form without holds is sent at once.
 */
import { holdForm, whenComplete } from "korvessa-ui/composers/with-redux-form/on-its-way";
import { showFailed } from "korvessa-ui/notifications/notices";
import { expect, test, vi } from "vitest";

vi.mock("korvessa-ui/notifications/notices", () => ({ showFailed: vi.fn() }));

test.each([
  ["once both pictures are there", [true, true], 1],
  ["not without one that has failed, and its writer is told so", [true, false], 0],
])("a form is sent %s, and another one at once", async (_, arrived, times) => {
  const [form, other] = [document.createElement("form"), document.createElement("form")];
  const text = form.appendChild(document.createElement("p"));
  // The holds are taken from a paragraph inside the form, not from the form itself.
  const ends = arrived.map(() => holdForm(text));
  const [send, sendOther] = [vi.fn(), vi.fn()];
  whenComplete(form, send);
  whenComplete(other, sendOther);
  expect([send, sendOther].map(({ mock }) => mock.calls.length)).toEqual([0, 1]);
  for (const [index, end] of ends.entries()) end(arrived[index] ?? false);
  await new Promise((resolve) => setTimeout(resolve, 5));
  expect(send).toHaveBeenCalledTimes(times);
  // Expects 0 notices, then 1. The mock is shared and not reset in between, so the order of the
  // cases matters.
  expect(showFailed).toHaveBeenCalledTimes(1 - times);
  whenComplete(form, send);
  // Ended holds no longer count, even failed ones: 1 + 1 calls, or 0 + 1.
  expect(send).toHaveBeenCalledTimes(times + 1);
});

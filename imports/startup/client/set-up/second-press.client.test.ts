/*
 * Sends pairs of clicks at a short list whose buttons remove themselves, and reads from the
 * remaining names whether the second click got through.
 */
import "imports/startup/client/set-up/second-press";
import { expect, test } from "vitest";

const names = (): string[] => [...document.querySelectorAll("button")].map(({ name }) => name);

/** Presses what is at the top of the list, which then goes. */
function press(first: object, second: object): string[] {
  document.body.innerHTML = ["Ada", "Ben", "Cleo"].map((name) => `<button name="${name}"></button>`).join("");
  for (const button of document.querySelectorAll("button")) button.onclick = () => button.remove();
  for (const how of [first, second]) {
    const event = new PointerEvent("click", { bubbles: true, detail: 1, ...how });
    document.querySelector("button")?.dispatchEvent(event);
  }
  return names();
}

test("the second press of a double one does not reach what has taken the place of the first", () => {
  const finger = { pointerType: "touch", clientX: 40, clientY: 300 };
  expect(press({}, { detail: 2 })).toEqual(["Ben", "Cleo"]);
  expect(press(finger, { ...finger, clientX: 45 })).toEqual(["Ben", "Cleo"]);
  // A blocked press is not remembered, so the last one known is still at (40, 300). Starting 300
  // pixels below keeps this first tap from being taken for its second.
  const elsewhere = { ...finger, clientY: 600 };
  // The taps are 50 pixels apart, beyond the limit of 16, so Ben goes too.
  expect(press(elsewhere, { ...elsewhere, clientX: 90 })).toEqual(["Cleo"]);
  expect(press({}, {})).toEqual(["Cleo"]);
});

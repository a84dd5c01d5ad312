/*
 * Drives the whole picker with DOM events, and checks both what it reports and what it draws. The
 * harness component feeds each change back as the next value and copies it to a module variable
 * that the assertions read. The helpers look their elements up afresh on each call and send events
 * inside settle, because later steps rely on what earlier ones have drawn.
 */
import { AdvancedResponsePicker } from "korvessa-ui/components/shared/advanced-response-picker";
import type { PickerOption } from "korvessa-ui/components/shared/advanced-response-picker";
import { openPage, settle } from "korvessa-ui/testing";
import { useState } from "korvessa-vendor/react";
import type { ComponentProps } from "korvessa-vendor/react";
import { afterEach, beforeEach, expect, test, vi } from "vitest";

const OPTIONS: readonly PickerOption[] = [
  { key: "r", value: "Red", color: "#ff0000" },
  { key: "g", value: "Grün" },
  { key: "b", value: "Blue" },
];

let view: ReturnType<typeof openPage>;
/**
 * Not reset between tests: it holds the last change reported, so a test may read it only after its
 * own picker has reported one.
 */
let chosen: readonly PickerOption[];
beforeEach(() => (view = openPage()));
afterEach(() => view.close());

type Props = ComponentProps<typeof AdvancedResponsePicker>;

/**
 * The picker shows the value it is given, so each change has to be handed back. The value prop
 * counts only at the first drawing. A test can replace the options, but not onChange, which comes
 * after the spread.
 */
function Form({ value, ...rest }: Props) {
  const [current, setCurrent] = useState(value);
  const change = (next: readonly PickerOption[]): void => {
    chosen = next;
    setCurrent(next);
  };
  return <AdvancedResponsePicker options={OPTIONS} {...rest} value={current} onChange={change} />;
}

const find = (selector: string, text?: string): HTMLElement => {
  const found = [...view.page.querySelectorAll<HTMLElement>(selector)];
  const [first] = text === undefined ? found : found.filter(({ textContent }) => textContent === text);
  if (!first) throw new Error(`There is no ${selector} ${text ?? ""}`);
  return first;
};
const texts = (selector: string): (string | null)[] =>
  Array.from(view.page.querySelectorAll(selector), ({ textContent }) => textContent);
const click = (selector: string, text?: string): void => settle(() => find(selector, text).click());
/**
 * Looks the input up again for each key, since a key can take it away: after Escape with something
 * chosen, the next key would throw.
 */
const press = (...keys: readonly string[]): void => {
  for (const key of keys)
    settle(() => find(".arp_input").dispatchEvent(new KeyboardEvent("keydown", { key, bubbles: true })));
};
/**
 * React keeps track of values set through the input's own property and would drop the event as no
 * change. The prototype's setter goes round that, so the handler runs.
 */
function type(selector: string, text: string): void {
  const input = find(selector);
  Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, "value")?.set?.call(input, text);
  settle(() => input.dispatchEvent(new Event("input", { bubbles: true })));
}
const keys = () => chosen.map(({ key }) => key);

test("options are found without regard to accents, and chosen with the keyboard", () => {
  view.draw(<Form />);
  type(".arp_input", "gru");
  expect(texts("[role=option]")).toEqual(["Grün"]);
  press("Enter");
  expect(keys()).toEqual(["g"]);
  type(".arp_input", "gru");
  press("Enter");
  expect([keys(), view.page.querySelector("input")?.value]).toEqual([["g"], ""]);
  // The second Enter found only the chosen Grün, so it just cleared the text and left no cursor.
  // From there three steps down reach places 0, 1 and 2, and the last is Blue.
  press("ArrowDown", "ArrowDown", "ArrowDown", "Enter");
  expect(keys()).toEqual(["g", "b"]);
  press("Backspace");
  expect(keys()).toEqual(["g"]);
  press("Escape");
  expect(view.page.querySelector(".arp_dropdown, .arp_input")).toBeNull();
  expect(document.activeElement).toBe(find(".arp_input-wrap"));
});

// The value is a single option here, not a list, yet the change comes back as a list of one.
test("where one choice is allowed, the next takes its place", () => {
  view.draw(<Form allowMultiple={false} value={OPTIONS[0]} />);
  click(".arp_input-wrap");
  click("[role=option]", "Blue");
  expect([keys(), view.page.querySelector(".arp_dropdown")]).toEqual([["b"], null]);
});

test("chosen options can be put in order and taken out", () => {
  view.draw(<Form value={OPTIONS} />);
  const disabled = () => texts(".m-disabled").length;
  expect(disabled()).toBe(2);
  click("[aria-label='Move Blue up']");
  expect(keys()).toEqual(["r", "b", "g"]);
  click("[aria-label='Remove Red']");
  click("[aria-label='Remove Blue']");
  expect([keys(), view.page.querySelector(".arp_label-list-order-ctrl")]).toEqual([["g"], null]);
});

test("a new option gets a colour and is told apart from those that are stored", () => {
  view.draw(<Form allowNewOption value={[]} />);
  type(".arp_input", "red");
  expect(view.page.querySelector(".arp_dropdown-controls")).toBeNull();
  type(".arp_input", "Pink ");
  click("[aria-label=Teal]");
  click("[data-cy=color-picker-button]");
  type(".hex_input", "#12");
  type(".hex_input", "ABC");
  click(".arp_dropdown-submit", "Add Option");
  expect(chosen).toEqual([{ value: "Pink", color: "#abc", isUpdated: true }]);
  // Pink is not among the options and is listed only because it is chosen. Its text matches
  // without regard to case, so no second row offers to add it.
  type(".arp_input", "pink");
  expect(texts("[role=option]")).toEqual(["Pink"]);
});

test("a chosen option is renamed in its place", () => {
  view.draw(<Form allowNewOption value={OPTIONS.slice(0, 2)} />);
  click("[aria-label='Edit Red']");
  type(".arp_input", "Rose");
  click(".arp_color-picker-button", "No Color");
  click(".arp_dropdown-submit", "Change Option");
  expect(chosen).toEqual([{ key: "r", value: "Rose", color: undefined, isUpdated: true }, OPTIONS[1]]);
});

test("a click elsewhere closes the list and forgets what was typed, but only when it is over", async () => {
  view.draw(<Form />);
  type(".arp_input", "blu");
  const send = (name: string) =>
    settle(() => document.body.dispatchEvent(new Event(name, { bubbles: true })));
  for (const name of ["pointerdown", "focusin"]) send(name);
  expect(view.page.querySelector(".arp_dropdown")).not.toBeNull();
  send("pointerup");
  // Leaving is handled in a timer after the release, hence the poll. "blu" is only part of a name,
  // so nothing is chosen by it.
  await expect.poll(() => view.page.querySelector(".arp_dropdown")).toBeNull();
  expect(view.page.querySelector("input")?.value).toBe("");
});

test("the list stays for the click of a finger, which comes when the focus has gone already", () => {
  view.draw(<Form />);
  type(".arp_input", "blu");
  const option = find("[role=option]");
  const send = (target: Element, ...names: readonly string[]): void => {
    for (const name of names) settle(() => target.dispatchEvent(new Event(name, { bubbles: true })));
  };
  // The pointerup ends the first press, and mousedown begins another. That second press is what
  // makes the picker ignore the focusin on the body.
  send(option, "pointerdown", "pointerup", "mousedown");
  send(document.body, "focusin");
  send(option, "mouseup");
  click("[role=option]");
  expect(keys()).toEqual(["b"]);
});

test("a button that is pressed next finds what was typed", () => {
  const save = vi.fn();
  view.draw(
    <>
      <Form allowNewOption value={[]} />
      <button onClick={() => save(chosen)}>Save</button>
    </>,
  );
  type(".arp_input", "Pink");
  for (const name of ["pointerdown", "pointerup"])
    settle(() => find("button", "Save").dispatchEvent(new Event(name, { bubbles: true })));
  // The picker listens for clicks on the document in the capture phase, so Pink is in the choice
  // before the button's own handler reads it.
  click("button", "Save");
  expect(save).toHaveBeenCalledExactlyOnceWith([{ value: "Pink", isUpdated: true }]);
});

// Tab takes over the typed text before moving on, while Escape closes without taking it.
test.each([
  ["Tab", ["Red", "Pink"]],
  ["Escape", ["Red"]],
])("%s keeps or drops what was typed", (key, expected) => {
  view.draw(<Form allowNewOption value={OPTIONS.slice(0, 1)} />);
  // With Red chosen, the input is drawn only while the picker is open, so this click has to come
  // before the typing.
  click(".arp_input-wrap");
  type(".arp_input", "Pink");
  press(key);
  expect(texts("ul .arp_label-list-text")).toEqual(expected);
});

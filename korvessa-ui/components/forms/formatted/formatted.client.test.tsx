/*
 * Draws labelled fields into a test page and checks what `adapter`, `Label` and the controls make
 * of form state and screen props together. `inputOf` plays the form's side of a field, and `meta`
 * its state. The first test covers classes and messages of the frame, the later ones how a label,
 * handlers, checkbox, select and cancel button behave.
 */
import type { FormMeta } from "korvessa-ui/components/forms/field";
import { LabeledAdvancedSelect as LabeledSelect } from "korvessa-ui/components/forms/formatted/labeled/advanced-select";
import { Cancel } from "korvessa-ui/components/forms/formatted/labeled/cancel";
import { LabeledCheckbox } from "korvessa-ui/components/forms/formatted/labeled/checkbox";
import { LabeledText } from "korvessa-ui/components/forms/formatted/labeled/text";
import { controlsOf } from "korvessa-ui/components/forms/testing";
import { openPage, settle } from "korvessa-ui/testing";
import type { ComponentProps } from "korvessa-vendor/react";
import { afterAll, expect, test, vi } from "vitest";

const { page, draw, close } = openPage();
const { find, write, click } = controlsOf(page);
afterAll(close);

const inputOf = (value: unknown, onChange = vi.fn()) => ({
  name: "tried",
  value,
  onChange,
  onBlur: vi.fn(),
  onFocus: vi.fn(),
});
/**
 * Undefined means that no such element exists, while "" means one without text; the table below
 * relies on the difference.
 */
const textOf = (selector: string) => page.querySelector(selector)?.textContent;

const WRONG = { touched: true, invalid: true, error: "Too short" };

// Silencing the status takes away the message but not the "error" class, because the frame reads
// `meta` itself. A field nobody has touched shows neither. A right field without praise still
// draws an empty message, hence "" there.
test.each<[string, FormMeta, ComponentProps<typeof LabeledText>["label"], string, string | undefined]>([
  ["wrong", WRONG, "Name", "field error", "Too short"],
  [
    "wrong in two ways",
    { ...WRONG, error: { a: "Too short", b: "Too new" } },
    "Name",
    "field error",
    "Too short, Too new",
  ],
  ["wrong and silent", WRONG, { silent: true }, "field error", undefined],
  ["wrong and without a status", WRONG, { showStatus: false }, "field error", undefined],
  ["wrong and new", { invalid: true, error: "Too short" }, "Name", "field", undefined],
  ["right", { touched: true, valid: true }, "Name", "field success", ""],
  ["right and praised", { touched: true, valid: true }, { success: "Free" }, "field success", "Free"],
])("a field that is %s", (_, meta, label, className, message) => {
  draw(<LabeledText input={inputOf("a")} meta={meta} label={label} />);
  // The whole class text is compared, so an additional class on the frame fails the case too.
  expect(page.firstElementChild?.className).toBe(className);
  expect(textOf(".input-message")).toBe(message);
});

test("the label belongs to its control; handlers of the screen come beside those of the form", () => {
  const onForm = vi.fn();
  const onScreen = vi.fn();
  draw(
    <LabeledText
      input={inputOf("a", onForm)}
      meta={{ dirty: true }}
      label={{ labelText: "Name", helpText: "Not this one" }}
      helpText="As on your badge"
      field={{ placeholder: "Ada", disabled: true, onChange: onScreen }}
      icon="user"
    />,
  );
  // `labels` is the browser's own link from control to label, so it is filled only if the label's
  // `htmlFor` matches the input's id.
  const { labels, placeholder, disabled } = page.querySelector("input") ?? {};
  // For a text, `disabled` inside `field` has no effect; the select further down does obey it.
  expect([labels?.[0]?.textContent, placeholder, disabled]).toEqual(["Name", "Ada", false]);
  expect(page.querySelector(".label.dirty > .label-edit.fa-pen")).not.toBeNull();
  // The help text given beside `label` wins over the one within it. The leading space stands
  // between the icon and the text.
  expect(textOf(".help-text")).toBe(" As on your badge");
  write("input", "b");
  // Both handlers hear the same value once; neither replaces the other.
  expect([onForm.mock.calls, onScreen.mock.calls]).toEqual([[["b"]], [["b"]]]);
});

test("a checkbox has its text and help beside it, and its value is whether it is checked", async () => {
  const onChange = vi.fn();
  draw(
    <LabeledCheckbox
      input={inputOf(true, onChange)}
      label="Remind me"
      helpText="An hour before"
      captionLabel={{ captionLabelText: "Reminders" }}
    />,
  );
  // The look is repeated until the box is drawn, with `settle` run before each attempt.
  await vi.waitFor(() => {
    settle();
    expect(page.querySelector("input")?.checked).toBe(true);
  });
  expect(textOf(".m-caption > .label")).toBe("Reminders");
  // Text and help are separate elements without a space between them, so their texts run together
  // here.
  expect(textOf(".checkbox")).toBe("Remind meAn hour before");
  click("input");
  expect(onChange).toHaveBeenCalledExactlyOnceWith(false);
});

test("a select is switched off among its own properties", async () => {
  draw(
    <>
      <LabeledSelect className="on" input={inputOf("")} disabled />
      <LabeledSelect className="off" input={inputOf("")} field={{ disabled: true }} />
    </>,
  );
  await vi.waitFor(() => {
    settle();
    // Only `disabled` within `field` reaches the select; the one given to the labelled field
    // itself does not.
    expect([find(".on input").disabled, find(".off input").disabled]).toEqual([false, true]);
  });
});

test("cancelling sends nothing", () => {
  // An empty title counts as none and gives way to the usual one.
  draw(<Cancel title="" />);
  const { title, type, className } = page.querySelector("button") ?? {};
  expect([title, type, className]).toEqual(["Cancel and go back", "button", "button button--tertiary"]);
});

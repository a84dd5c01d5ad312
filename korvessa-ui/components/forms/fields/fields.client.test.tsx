/*
 * Tests several form fields together in an emulated page: how they show a value, and what they
 * report after a click, typing or leaving. All tests share one page, into which each draws its own
 * fields. Where a field loads a part of itself later, the test repeats `settle` and a check until
 * that part is there.
 */
import { BooleanField, Button, Code, DropdownButton } from "korvessa-ui/components/forms/fields";
import { MultiChoice } from "korvessa-ui/components/forms/fields/multi-choice";
import { Url } from "korvessa-ui/components/forms/fields/url";
import { controlsOf } from "korvessa-ui/components/forms/testing";
import { openPage, settle } from "korvessa-ui/testing";
import { range } from "korvessa-vendor/lodash";
import type { ComponentProps } from "korvessa-vendor/react";
import { afterAll, expect, test, vi } from "vitest";

// The emulated page has no sizes.
vi.stubGlobal(
  "ResizeObserver",
  class {
    /**
     * The methods do nothing, so code that watches sizes can run but is never told of a change.
     */
    observe() {}
    unobserve() {}
    disconnect() {}
  },
);

const { page, draw, close } = openPage();
const { find, write, click, leave } = controlsOf(page);
afterAll(close);

/**
 * The kit's select has an input of its own with the role combobox; this leaves it out and finds
 * the one for the address.
 */
const ADDRESS = "input:not([role=combobox])";

/** Draws an address and waits for the component kit. */
async function drawUrl(props: ComponentProps<typeof Url>) {
  const onChange = vi.fn();
  const onBlur = vi.fn();
  // A new key makes React mount a new field, so no state of the one drawn before is carried over.
  draw(<Url key={Math.random()} {...props} onChange={onChange} onBlur={onBlur} />);
  const shown = () => page.querySelector(".ant-select")?.textContent;
  await vi.waitFor(() => {
    settle();
    expect(shown()).toBeTruthy();
  });
  // Reads the page anew at each call: first the kind of address, then the rest of it.
  return { onChange, onBlur, read: () => [shown(), find(ADDRESS).value] };
}

test.each([
  ["mailto:a@b.example", "mailto:", "a@b.example"],
  ["/people", "Internal", "people"],
  ["b.example", "http://", "b.example"],
  [null, "http://", ""],
])("the address %s is shown in two parts, and nothing is reported", async (value, kind, rest) => {
  const { read, onChange } = await drawUrl({ value });
  expect(read()).toEqual([kind, rest]);
  expect(onChange).not.toHaveBeenCalled();
});

test("a whole address can be typed or pasted; an empty one is none", async () => {
  const { read, onChange, onBlur } = await drawUrl({});
  // The kind typed along with the address moves over to the select, and the input keeps the rest.
  write(ADDRESS, "https://b.example/c");
  expect(read()).toEqual(["https://", "b.example/c"]);
  leave(ADDRESS);
  write(ADDRESS, "");
  leave(ADDRESS);
  expect(onChange.mock.calls).toEqual([["https://b.example/c"], ["https://"]]);
  expect(onBlur.mock.calls).toEqual([["https://b.example/c"], [null]]);
});

// Radio buttons of one form exclude each other when they share a name, so two checked answers show
// that each question has a group of its own.
test("two questions can both be answered with yes", () => {
  const onChange = vi.fn();
  draw(
    <form>
      <BooleanField className="first" value={true} />
      <BooleanField className="second" value={true} onChange={onChange} />
      <BooleanField className="unset" value="" />
      <BooleanField className="absent" />
    </form>,
  );
  const checked = (name: string) =>
    [...page.querySelectorAll<HTMLInputElement>(`.${name} input`)].map((radio) => radio.checked);
  // Each pair is Yes, then No. An empty text checks neither, while a value left out counts as
  // false.
  expect(["first", "second", "unset", "absent"].map(checked)).toEqual([
    [true, false],
    [true, false],
    [false, false],
    [false, true],
  ]);
  // The radio button holds the text "false", but the handler must get the boolean.
  click(".second input[value=false]");
  expect(onChange).toHaveBeenCalledExactlyOnceWith(false);
});

test.each([
  ["chooses one", { value: "a" }, 1, ["b"]],
  ["takes the only one back", { value: "a" }, 0, []],
  ["adds one", { value: ["a"], allowMultiple: true }, 1, ["a", "b"]],
  ["takes one of several back", { value: ["a", "b"], allowMultiple: true }, 0, ["b"]],
])("a click on an answer %s", (_, props, position, expected) => {
  // Whether one or several answers are allowed, the whole new choice is reported as an array;
  // taking back the only answer gives an empty one.
  const onChange = vi.fn();
  // One option more than the alphabet has letters, to see what stands before the last.
  const options = range(27).map((at) => ({
    key: "abcdefghijklmnopqrstuvwxyz0".charAt(at),
    value: `Answer ${at}`,
  }));
  draw(<MultiChoice {...props} options={options} onChange={onChange} />);
  // Positions count from zero, `nth-child` from one.
  click(`li:nth-child(${position + 1})`);
  expect(onChange).toHaveBeenCalledExactlyOnceWith(expected);
  expect(find("li:first-child").textContent).toContain("A.");
  expect(find("li:last-child").textContent).toContain("-.");
});

test("a button says by its classes how it looks", () => {
  draw(
    <>
      <Button className="a" buttonStyles={["small", "", "primary"]} disabled />
      <Button className="b" buttonStyles={["small"]} isAppButton loading />
    </>,
  );
  // The empty style leaves no class behind. The app button keeps just its own class, so neither
  // its style nor `loading` shows.
  expect([...page.querySelectorAll("button")].map(({ className }) => className)).toEqual([
    "a button button--small button--primary m-disabled",
    "b",
  ]);
});

test("further actions open for a click that comes before the code of the pop-over", async () => {
  draw(<DropdownButton title="Save" additionalActions={["Copy"]} dispatch={vi.fn()} />);
  // Comes right after drawing, so it meets the toggle of the fallback; the list must then appear
  // without a second click.
  click("[aria-label='More actions']");
  await vi.waitFor(() => {
    settle();
    // Looked for in the whole document, since the kit renders a pop-over into the body by default.
    expect(document.querySelector(".popover-actions_list")?.textContent).toBe("Copy");
  });
});

test("code reaches the form when there is a pause, and what is written last is not lost", async () => {
  const autofill = vi.fn();
  const onChange = vi.fn();
  draw(<Code name="css" value="a {}" syntax="css" {...{ onChange, autofill }} />);
  await vi.waitFor(() => {
    settle();
    // A highlighted selector shows that the editor has loaded and knows the syntax.
    expect(page.querySelector(".token.selector")?.textContent).toBe("a");
  });
  // Two texts within one pause make one report, with the later text.
  write("textarea", "a { top: 0");
  write("textarea", "a { top: 0 }");
  expect(onChange).not.toHaveBeenCalled();
  await vi.waitFor(() => expect(onChange.mock.calls).toEqual([["a { top: 0 }"]]));
  expect(autofill).toHaveBeenCalledExactlyOnceWith("css", "a { top: 0 }");
  write("textarea", "<b>");
  // Unmounts the editor before the pause is over, which has to flush the waiting text at once;
  // hence no waiting before the last check.
  draw(null);
  expect(onChange).toHaveBeenLastCalledWith("<b>");
});

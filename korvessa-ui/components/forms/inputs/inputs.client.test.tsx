/*
 * Draws the inputs into one shared page and works them by typing, clicking and leaving, to check
 * what they report and what they show. Since the page is shared, keys decide whether a control
 * starts anew or keeps its state from the draw before.
 */
import {
  NumberInput,
  Option,
  Password,
  Radio,
  Select,
  Text,
  TextArea,
} from "korvessa-ui/components/forms/inputs";
import { controlsOf } from "korvessa-ui/components/forms/testing";
import { openPage } from "korvessa-ui/testing";
import { useState } from "korvessa-vendor/react";
import type { ComponentProps } from "korvessa-vendor/react";
import { afterAll, expect, test, vi } from "vitest";

const { page, draw, close } = openPage();
const { find, write, click, leave } = controlsOf(page);
afterAll(close);

test.each([
  ["text", <Text key="text" />],
  ["password", <Password key="password" />],
  ["text area", <TextArea key="area" />],
  [
    "select",
    <Select key="select">
      <Option name="None" value="" />
      <Option name="Some" value="some" />
    </Select>,
  ],
])("a %s reports what is in it, and null for nothing", (_, control) => {
  // One mock serves both handlers, so the last null is the report on leaving.
  const reports = vi.fn();
  const { type: Control, props } = control;
  draw(<Control {...props} className="tried" onChange={reports} onBlur={reports} />);
  write(".tried", "some");
  write(".tried", "");
  leave(".tried");
  expect(reports.mock.calls).toEqual([["some"], [null], [null]]);
});

test("a text of several lines keeps its words apart in one line", () => {
  draw(<Text key="lines" className="tried" value={"Ferries\nand quays"} onChange={vi.fn()} />);
  expect(find(".tried")).toHaveProperty("value", "Ferries and quays");
});

test("an element gets only what it understands of what a form tells all controls alike", () => {
  // React reports attributes it does not know through console.error, so silence there is part of
  // the check.
  const warn = vi.spyOn(console, "error");
  const told = { allowMultiple: true, count: 5, character: <i />, "data-cy": "tried", maxLength: 3 };
  draw(
    <>
      <Text {...told} />
      <TextArea {...told} />
      <Select {...told} />
    </>,
  );
  const attributes = [...page.querySelectorAll("[data-cy=tried]")].map((element) =>
    element.getAttributeNames(),
  );
  expect(attributes.map((names) => names.includes("maxlength"))).toEqual([true, true, true]);
  // The names come back in lower case, hence the pattern that ignores case; "multiple" also
  // catches allowMultiple.
  expect(attributes.flat().filter((name) => /count|character|multiple/i.test(name))).toEqual([]);
  expect(warn).not.toHaveBeenCalled();
  warn.mockRestore();
});

test("passing a radio with the keyboard does not choose it", () => {
  const onChange = vi.fn();
  const onBlur = vi.fn();
  draw(<Radio value={true} checked={false} onChange={onChange} onBlur={onBlur} />);
  leave("input");
  // Called without any argument, so a form cannot mistake leaving for a choice.
  expect(onBlur).toHaveBeenCalledExactlyOnceWith();
  click("input");
  // The value true arrives as text, because an element's value is a string.
  expect(onChange).toHaveBeenCalledExactlyOnceWith("true");
});

type Given = ComponentProps<typeof NumberInput>;

/** A number in a form: what it reports becomes its value. */
function Numbered({ onChange, ...props }: Given) {
  const [value, setValue] = useState(props.value);
  const take: Given["onChange"] = (next) => {
    setValue(next);
    onChange?.(next);
  };
  // Leaving goes through the same function as typing, so the corrected number also becomes the
  // value.
  return <NumberInput {...props} value={value} onChange={take} onBlur={take} />;
}

// The upper bound is applied first and the lower one last: with min 10 and max 5, 30 becomes 5 and
// then 10. For "1" with min 10 the form already gets 10, while the "1" stays visible so that
// typing can go on.
test.each<[string, Given, string, unknown, string]>([
  ["text without bounds", {}, "12", "12", "12"],
  ["a number with bounds", { min: 0 }, "12", 12, "12"],
  ["no less than the least", { min: 0 }, "-5", 0, "0"],
  ["no more than the most", { max: 10 }, "25", 10, "10"],
  ["the least where the bounds cross", { min: 10, max: 5 }, "30", 10, "10"],
  ["null for nothing", { min: 3, value: 7 }, "", null, ""],
  ["a fraction that is not finished", { max: 10 }, "1.0", 1, "1.0"],
  ["the beginning of a number that is large enough", { min: 10, max: 99 }, "1", 10, "1"],
])("a number input reports %s", (_, props, typed, reported, shown) => {
  const onChange = vi.fn();
  // A key for each row keeps the number typed in one from carrying over to the next.
  draw(<Numbered key={JSON.stringify(props) + typed} {...props} onChange={onChange} />);
  write("input", typed);
  expect(onChange).toHaveBeenLastCalledWith(reported);
  expect(find("input").value).toBe(shown);
});

test("a number input begins with its first value, follows its form, and is within its bounds when it is left", () => {
  // The initial 5 wins over the value 7 and is not raised to 10, as bounds are not applied on the
  // first draw.
  draw(<NumberInput key="meta" meta={{ initial: 5 }} value={7} min={10} />);
  expect(find("input").value).toBe("5");
  // The same key keeps the state, so this is an update: the value 0 differs from the 5 shown and
  // replaces it.
  draw(<NumberInput key="meta" meta={{ initial: 5 }} value={0} />);
  expect(find("input").value).toBe("0");
  draw(<Numbered key="left" min={10} />);
  write("input", "4");
  // Until here the "4" stays as the possible beginning of a larger number; leaving completes it
  // and puts the least value, 10, in its place.
  leave("input");
  expect(find("input").value).toBe("10");
});

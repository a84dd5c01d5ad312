/*
 * Tests the two controls on a page: how a checkbox merges its properties, and when buttons share a
 * style sheet.
 */
import { OrvaneButton } from "korvessa-ui/components/orvane-ui/button";
import { Checkbox } from "korvessa-ui/components/orvane-ui/checkbox";
import { openPage, settle } from "korvessa-ui/testing";
import { afterAll, expect, test, vi } from "vitest";

/**
 * Both tests draw on this one page, which is closed after the last of them.
 */
const { page, draw, close } = openPage();
afterAll(close);

test("a checkbox reports what its form wants, and describes itself", async () => {
  const [own, ofForm] = [vi.fn(), vi.fn()];
  draw(
    <Checkbox onChange={own} input={{ onChange: ofForm, checked: true }} helpText="Once a week">
      News
    </Checkbox>,
  );
  expect(page.textContent).toBe("NewsOnce a week");
  // Looked up afresh at each call, because the input appears only once the lazy part has loaded.
  const input = () => page.querySelector("input");
  await vi.waitFor(() => expect(input()?.checked).toBe(true));
  settle(() => input()?.click());
  // `input` is spread last, so its handler replaces the checkbox's own.
  expect([own.mock.calls.length, ofForm.mock.calls.length]).toEqual([0, 1]);
  const description = document.getElementById(input()?.getAttribute("aria-describedby") ?? "");
  expect(description?.textContent).toBe("Once a week");
});

test("buttons with the same settings share a sheet, and an absent setting leaves the rest alone", () => {
  const border = { buttonBorderWidth: "2px", buttonBorderStyle: "solid", buttonBorderColor: "rgb(1, 2, 3)" };
  // The button's sheet does not read `fontColor`, so red and blue lead to the same sheet.
  const settings = { ...border, fontColor: "red" };
  draw(
    <>
      <OrvaneButton settings={settings} text="One" loading />
      <OrvaneButton settings={{ ...settings, fontColor: "blue" }} text="Two" />
      <OrvaneButton text="Three" />
    </>,
  );
  // Three buttons make two sheets: one shared by the first two, and one without a border for the
  // third.
  const sheets = [...document.querySelectorAll("style[data-scope=button]")];
  expect(sheets.map(({ textContent }) => /border:[^;]*/.exec(textContent ?? "")?.[0])).toEqual([
    "border:2px solid rgb(1, 2, 3)",
    undefined,
  ]);
  const [one, two] = page.querySelectorAll("[data-m=button]");
  expect(one?.className).toBe(`loading ${two?.className}`);
});

/*
 * Checks how the opacity of a picked colour becomes the last two digits of the stored one.
 */
import { colorText } from "korvessa-ui/components/forms/fields/color-picker/color-text";
import { expect, test } from "vitest";

// Half is 127.5 of 255, rounded to 128, or 80 in hex; 0.05 lies below the limit of 0.08.
test.each([
  [1, "#0b5a6b"],
  [0.5, "#0b5a6b80"],
  [0.05, "#0b5a6b00"],
])("a colour of which %s can be seen is stored as %s", (a, expected) => {
  expect(colorText({ hex: "#0b5a6b", rgb: { r: 11, g: 90, b: 107, a } })).toBe(expected);
});

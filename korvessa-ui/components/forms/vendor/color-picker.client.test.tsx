/*
 * Draws the ColorPicker with a hex text, an rgba text and one that is no colour, then checks what
 * its field begins with and what it reports for a new entry.
 */
import { controlsOf } from "korvessa-ui/components/forms/testing";
import { ColorPicker } from "korvessa-ui/components/forms/vendor/color-picker";
import { openPage, settle } from "korvessa-ui/testing";
import { expect, test, vi } from "vitest";

// 33, 133 and 208 are 21, 85 and D0 in hex, so the first two rows show the same.
test.each([
  ["#2185d0", "2185D0"],
  ["rgba(33, 133, 208, 0.5)", "2185D0"],
  ["nothing", "FFFFFF"],
])("a colour is picked beginning with %s, and tells how opaque it is", async (value, shown) => {
  const { page, draw, close } = openPage();
  const { find, write } = controlsOf(page);
  const onChange = vi.fn();
  draw(<ColorPicker value={value} onChange={onChange} />);
  // The picker comes by a dynamic import: `find` throws until the field is there, and `waitFor`
  // tries again.
  await vi.waitFor(() => {
    settle();
    expect(find("input").value.toUpperCase()).toBe(shown);
  });
  write("input", "e5484d");
  expect(onChange).toHaveBeenLastCalledWith(
    expect.objectContaining({ hex: "#e5484d", rgb: { r: 229, g: 72, b: 77, a: expect.any(Number) } }),
  );
  close();
});

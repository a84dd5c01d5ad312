import type { PickedColor } from "korvessa-ui/components/forms/vendor/color-picker";

/** What is left of a colour below this cannot be seen. */
const LEAST_SEEN = 0.08;

/** A picked colour as it is stored: six digits, and two more when something shows through. */
export function colorText({ hex, rgb: { a } }: Pick<PickedColor, "hex" | "rgb">): string {
  if (hex === "transparent") return "#00000000";
  if (a >= 1) return hex;
  const alpha = a < LEAST_SEEN ? 0 : Math.round(a * 255);
  return `${hex}${alpha.toString(16).padStart(2, "0")}`;
}

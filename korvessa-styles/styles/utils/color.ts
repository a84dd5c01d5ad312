import { parseToRgb } from "korvessa-vendor/polished";
import type { Channels } from "korvessa-vendor/polished";

/** The channels of a setting's colour, or of the fallback when the setting has no value. */
export function color(value: unknown, fallback?: string): Channels {
  const text = String(value);
  if (text === "inherit") return parseToRgb("#fff");
  if (text !== "undefined") return parseToRgb(text);
  if (fallback) return parseToRgb(fallback);
  throw new Error(
    `A color call was done with a style setting that had no value and no inherited value passed.
      Fix the styles to pass an inherited value to fall back to`,
  );
}

import { _console } from "korvessa-utilities/common/console";
import { calculate } from "korvessa-vendor/css-math";

/** A length that is no number of pixels, more or less a plain number. */
const RELATIVE_SUM = /^\s*-?[\d.]+(?!px)(?:[a-z]+|%)\s*[+-]\s*[\d.]+(?=\s*$)/i;

/** The value of an expression over a setting: `${fontSize} + 2`. The fallback stands in for a setting without a value. */
export function calc(expression: string, fallback?: string | number): string {
  if (fallback === undefined && expression.includes("undefined"))
    _console.warn(
      `A calc call was done with a style setting that had no value and no inherited value passed.
      Fix the styles to pass an inherited value to fall back to.
      Final output was: ${expression}`,
    );
  const complete = expression.replaceAll("undefined", String(fallback));
  // Plain numbers mean pixels: 2 more than "1em" is not "3em".
  return calculate(complete.replace(RELATIVE_SUM, (sum) => `${sum}px`));
}

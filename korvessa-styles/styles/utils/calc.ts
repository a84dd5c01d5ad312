import { _console } from "korvessa-utilities/common/console";
import { calculate } from "korvessa-vendor/css-math";

/** The value of an expression over a setting: `${fontSize} + 2`. The fallback stands in for a setting without a value. */
export function calc(expression: string, fallback?: string | number): string {
  if (fallback === undefined && expression.includes("undefined"))
    _console.warn(
      `A calc call was done with a style setting that had no value and no inherited value passed.
      Fix the styles to pass an inherited value to fall back to.
      Final output was: ${expression}`,
    );
  return calculate(expression.replaceAll("undefined", String(fallback)));
}

export default calc;

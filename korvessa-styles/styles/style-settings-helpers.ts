/*
 * Turns arguments in the order of the CSS shorthand into settings with one key per side, and fills
 * in default widths.
 */
import type { StyleValues } from "korvessa-utilities/common/styles";

type Side = string | null | undefined;

type Sides<Name extends string> = Readonly<
  Record<`${Name}${"Top" | "Right" | "Bottom" | "Left"}`, string | undefined>
>;

/** One value for all sides, two for top and bottom and for left and right, or one for each. */
const sides =
  <const Name extends string>(name: Name) =>
  (top: Side, right?: Side, bottom?: Side, left?: Side): Sides<Name> =>
    named(
      name,
      bottom == null && left == null ? [top, right ?? top, top, right ?? top] : [top, right, bottom, left],
    );

function named<Name extends string>(name: Name, values: readonly Side[]): Sides<Name>;
function named(name: string, [top, right, bottom, left]: readonly Side[]) {
  // Null becomes undefined, but all four keys are present.
  return {
    [`${name}Top`]: top ?? undefined,
    [`${name}Right`]: right ?? undefined,
    [`${name}Bottom`]: bottom ?? undefined,
    [`${name}Left`]: left ?? undefined,
  };
}

/**
 * `margin("5px", "10px")` gives 5px at top and bottom, 10px right and left. A third value ends
 * this mirroring: `margin("5px", "10px", "0")` leaves `marginLeft` undefined.
 */
export const margin = sides("margin");
export const padding = sides("padding");
export const buttonPadding = sides("buttonPadding");

export const width = (
  contentMaxWidth = "1200px",
  contentWidth = "100%",
  widgetWidth = "100%",
): StyleValues => ({ contentMaxWidth, contentWidth, widgetWidth });

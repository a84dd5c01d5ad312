import { table, valuesOf } from "./table";

/** `GLOBAL` is the type of the style that a whole community shares; a widget's style is named after its type. */
export const STYLE_SETTINGS = table({ GLOBAL: "Global" });

export const STYLE_SETTINGS_SHAPE = table({ SQUARE: "square", ROUNDED: "rounded", CIRCLE: "circle" });

/** A shape's `value` is the corner radius with which portraits are drawn. */
export const STYLE_SETTINGS_SHAPE_CONFIG = table({
  [STYLE_SETTINGS_SHAPE.SQUARE]: { text: "Square", value: "0" },
  [STYLE_SETTINGS_SHAPE.ROUNDED]: { text: "Rounded", value: "5px" },
  [STYLE_SETTINGS_SHAPE.CIRCLE]: { text: "Circle", value: "50%" },
});

export const STYLE_SETTINGS_SHAPE_OPTIONS = table(
  valuesOf<{ text: string; value: string }>(STYLE_SETTINGS_SHAPE_CONFIG).map(({ text, value }) => ({
    name: text,
    value,
  })),
);

/*
 * Holds the choices for the items of a banner ad: size, shape, speed of rotation and number shown.
 * Each choice has a table of values and a list that pairs those values with the texts people read.
 * The tables of widths and height ratios repeat the size values as their keys, so a new size needs
 * an entry in four places: values, options, widths and ratios.
 */
import { table } from "./table";

export const BANNER_ADD_ITEM_SIZE_TYPES = table({
  XSMALL: "x-small",
  SMALL: "small",
  MEDIUM: "medium",
  LARGE: "large",
  XLARGE: "x-large",
  FULL: "full",
});

export const ITEM_SIZE_OPTIONS = table([
  { key: BANNER_ADD_ITEM_SIZE_TYPES.XSMALL, text: "Extra Small" },
  { key: BANNER_ADD_ITEM_SIZE_TYPES.SMALL, text: "Small" },
  { key: BANNER_ADD_ITEM_SIZE_TYPES.MEDIUM, text: "Medium" },
  { key: BANNER_ADD_ITEM_SIZE_TYPES.LARGE, text: "Large" },
  { key: BANNER_ADD_ITEM_SIZE_TYPES.XLARGE, text: "Extra Large" },
  { key: BANNER_ADD_ITEM_SIZE_TYPES.FULL, text: "Full" },
]);

/** Largest width of an item in pixels, by size. */
export const BANNER_ADD_ITEM_SIZE_MAX_WIDTHS = table({
  "x-small": 100,
  small: 150,
  medium: 200,
  large: 400,
  "x-large": 550,
  full: 1200,
});

/** Height of a wide item as a part of its width, by size. */
export const BANNER_ADD_ITEM_SIZE_HEIGHT_RATIO = table({
  "x-small": 0.35,
  small: 0.4,
  medium: 0.4,
  large: 0.4,
  "x-large": 0.4,
  full: 0.4,
});

/**
 * The height ratio above concerns the wide shape: a medium item at its largest width of 200 pixels
 * is 200 × 0.4 = 80 pixels high.
 */
export const BANNER_ADD_ITEM_SHAPE_TYPES = table({ WIDE: "wide", TALL: "tall" });

export const ITEM_SHAPE_OPTIONS = table([
  { key: BANNER_ADD_ITEM_SHAPE_TYPES.WIDE, text: "Wide" },
  { key: BANNER_ADD_ITEM_SHAPE_TYPES.TALL, text: "Tall" },
]);

/** Milliseconds from one item to the next. */
export const BANNER_ADD_ROTATION_SPEED_TYPES = table({ SLOW: 6000, NORMAL: 4000, FAST: 2500 });

/**
 * The keys are the pauses themselves, so the fastest choice has the smallest number, 2500. The
 * list runs from fast to slow, the reverse of the table.
 */
export const ROTATION_SPEED_OPTIONS = table([
  { key: BANNER_ADD_ROTATION_SPEED_TYPES.FAST, text: "Fast" },
  { key: BANNER_ADD_ROTATION_SPEED_TYPES.NORMAL, text: "Normal" },
  { key: BANNER_ADD_ROTATION_SPEED_TYPES.SLOW, text: "Slow" },
]);

export const BANNER_ADD_ITEMS_TO_DISPLAY_TYPES = table({
  ONE: 1,
  TWO: 2,
  THREE: 3,
  FOUR: 4,
  FIVE: 5,
  SIX: 6,
});

export const ITEMS_TO_DISPLAY_OPTIONS = table([
  { key: BANNER_ADD_ITEMS_TO_DISPLAY_TYPES.ONE, text: "One" },
  { key: BANNER_ADD_ITEMS_TO_DISPLAY_TYPES.TWO, text: "Two" },
  { key: BANNER_ADD_ITEMS_TO_DISPLAY_TYPES.THREE, text: "Three" },
  { key: BANNER_ADD_ITEMS_TO_DISPLAY_TYPES.FOUR, text: "Four" },
  { key: BANNER_ADD_ITEMS_TO_DISPLAY_TYPES.FIVE, text: "Five" },
  { key: BANNER_ADD_ITEMS_TO_DISPLAY_TYPES.SIX, text: "Six" },
]);

export const BANNER_AD_METRIC_CATEGORY = "Banner Ad";
export const BANNER_AD_METRIC_VIEW = "View";
export const BANNER_AD_METRIC_CLICK = "Click";

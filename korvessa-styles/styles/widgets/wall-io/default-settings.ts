/*
 * Sets only a default width, as `width()` gives it without arguments.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";
import { width } from "korvessa-styles/styles/style-settings-helpers";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(() => width());

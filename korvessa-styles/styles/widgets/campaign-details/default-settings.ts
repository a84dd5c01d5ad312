/*
 * Gives all four themes the same default settings for campaign details: none.
 */
import { defaultSettings } from "korvessa-styles/styles/style-module";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = defaultSettings(() => ({}));

/*
 * Builds this layout's sheet for the four themes from the shared pageLayoutWithBar.
 */
import { pageLayoutWithBar } from "korvessa-styles/styles/shared/page-layout";
import { inEveryTheme } from "korvessa-styles/styles/style-module";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(pageLayoutWithBar);

/*
 * Passes the shared detailsTags builder on unchanged; no rules are added here.
 */
import { detailsTags } from "korvessa-styles/styles/shared/attribute";
import { inEveryTheme } from "korvessa-styles/styles/style-module";

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(detailsTags);

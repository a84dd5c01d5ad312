import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition } from "korvessa-styles/styles/style-module";

/** A bulletin looks as it was written. */
const campaignDetails = (): SheetDefinition => ({ "@global": { ".group-layout": {} }, section: {} });

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(campaignDetails);

import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition } from "korvessa-styles/styles/style-module";

/** To be copied for a new type of widget. */
const example = (): SheetDefinition => ({ section: {}, container: { "& .example": { color: "#F00" } } });

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(example);

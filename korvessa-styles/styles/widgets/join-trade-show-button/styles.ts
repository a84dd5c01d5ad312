import standardButton from "korvessa-styles/styles/shared/button";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Parts, SheetDefinition, SheetWith, StyleContext } from "korvessa-styles/styles/style-module";

const joinTradeShowButton = (
  context: StyleContext,
  parts: Parts<{ button: SheetWith<"button"> }> = context,
): SheetDefinition => ({
  "@global": { ".group-layout": {} },
  section: {},
  button: { extend: (parts.button ?? standardButton(context)).button },
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(joinTradeShowButton);

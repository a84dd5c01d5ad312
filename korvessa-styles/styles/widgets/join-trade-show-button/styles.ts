import standardButton from "korvessa-styles/styles/shared/button";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Parts, SheetDefinition, SheetWith, StyleContext } from "korvessa-styles/styles/style-module";

const joinTradeShowButton = (
  context: StyleContext,
  parts: Parts<{ button: SheetWith<"button"> }> = context,
): SheetDefinition => ({
  "@global": { ".group-layout": {} },
  section: {},
  // It has no box of its own that would keep what follows away from it.
  button: { extend: (parts.button ?? standardButton(context)).button, margin: "15px 0" },
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(joinTradeShowButton);

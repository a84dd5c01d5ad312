/*
 * Builds the sheet of a box that shows a QR code with a hint and a text below it. The box keeps a
 * white ground in each theme, and its text colour is chosen for that ground.
 */
import { boxOf, contentBoxOf, fontOf, heightsOf } from "korvessa-styles/styles/building-blocks";
import { rteTextStyles } from "korvessa-styles/styles/shared/rte-text";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Parts, Rule, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

/**
 * Without a second argument the context serves as parts too. A caller can hand in rte to replace
 * the standard text styles.
 */
function myQrCode(context: StyleContext, parts: Parts<{ rte: Rule }> = context): SheetDefinition {
  const { settings, userSettings, theme } = parts;
  // The two colours stand after boxOf and fontOf, so they win over any that these bring along.
  return {
    "@global": { ".group-layout": {} },
    section: {
      ...boxOf(settings),
      ...fontOf(userSettings),
      display: "inline-block",
      // Scanners want white around a code, so the text cannot have the page's colour.
      backgroundColor: "#ffffff",
      color: userSettings.fontColor ?? theme.colors.gray600,
    },
    container: {
      ...contentBoxOf(settings),
      ...heightsOf(settings),
      position: "relative",
      textAlign: "center",
    },
    qrCode: { width: "80%", height: "auto" },
    qrHint: { margin: "var(--space-3) 0", fontWeight: "600" },
    qrText: { extend: parts.rte ?? rteTextStyles(context), textAlign: "left" },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(myQrCode);

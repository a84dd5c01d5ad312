/*
 * Styles the badge scanner as a centred column with a large button, the code field and below them
 * what a scan has brought. The leads list and the check-in box both start from the result rule, so
 * a change to it shows in two places. Forms, leads and details can be given in parts; otherwise
 * they are built from the context.
 */
import { boxOf, contentBoxOf, heightsOf } from "korvessa-styles/styles/building-blocks";
import { buttonReset, flexCenter } from "korvessa-styles/styles/mixins";
import standardForms from "korvessa-styles/styles/shared/forms";
import { organizationLeadsStyles } from "korvessa-styles/styles/shared/organization-leads";
import { scanDetailsStyles } from "korvessa-styles/styles/shared/scan-details";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Parts, Rule, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

/** What a scan has brought stands below the button, away from the edges of a phone. */
const result: Rule = {
  width: "100%",
  maxWidth: 640,
  boxSizing: "border-box",
  margin: "var(--space-5) auto 0",
  padding: "0 var(--space-4) var(--space-5)",
};

/** Where badges are scanned, and what a scan has brought. */
function scanner(
  context: StyleContext,
  parts: Parts<{ forms: Rule; leadsList: Rule; scanDetails: Rule }> = context,
): SheetDefinition {
  const { settings } = parts;
  // Worked out once, ahead of the sheet, for the check-in box and for building the leads list. It
  // is passed on in a copy of the context, so the context itself stays unchanged. If parts brings
  // its own leadsList, these details reach only the check-in box.
  const scanDetails = parts.scanDetails ?? scanDetailsStyles(context);
  // The container's own height, direction and top padding stand after the spreads and so win over
  // what heightsOf, flexCenter or contentBoxOf may set.
  return {
    "@global": { ".group-layout": {} },
    section: { ...boxOf(settings), height: "100%", backgroundColor: settings.backgroundColor },
    container: {
      ...contentBoxOf(settings),
      ...heightsOf(settings),
      ...flexCenter(),
      position: "relative",
      flexDirection: "column",
      height: "100%",
      paddingTop: "var(--space-6)",
      textAlign: settings.alignment,
    },
    scanButton: {
      ...buttonReset(),
      color: settings.fontColor,
      fontSize: settings.fontSize,
      cursor: "pointer",
      "& i": { fontSize: 92 },
      "& span": { display: "block", marginTop: 8, fontWeight: "600", textTransform: "uppercase" },
    },
    code: {
      extend: parts.forms ?? standardForms(context),
      "& .input": { display: "block", maxWidth: 260, margin: "var(--space-4) auto 0", textAlign: "center" },
    },
    repeatedScanInfo: { paddingBottom: 40, "& b, & strong": { fontWeight: "bold" } },
    leadsList: {
      ...result,
      extend: parts.leadsList ?? organizationLeadsStyles(context, { ...context, scanDetails }),
      "& > [role=alert]": { marginBottom: "var(--space-5)" },
      "& .scanDetails": {
        display: "grid",
        gap: "var(--space-5)",
        textAlign: "left",
        "& .scanDetails_info": { margin: 0 },
        "& .scanDetails_notes": { display: "grid", gap: "var(--space-3)" },
      },
    },
    checkInModal: { ...result, extend: scanDetails },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(scanner);

import kit from "korvessa-styles/styles/kit";
import type { Rule } from "korvessa-styles/styles/style-module";

/** On paper there is the agenda, not what is pressed around it. */
export const printOnly = (): Rule => ({
  "@media print": {
    "body *": { boxShadow: "none" },
    [[
      // Within the content such a group says whose page it is.
      ".group-header:not(.group-content *)",
      ".group-footer",
      ".group-sticky-footer",
      ".dayswitcher",
      ".toolbar",
      ".button",
      // Each widget's sheet names its own buttons.
      '[class*="s-button-"]',
      '[class*="c-button-"]',
      '[class*="s-buttonCTA-"]',
      ".add-to-calendar",
      ".paginate-button",
      ".searchButton",
      ".searchBox",
      kit.tabsBar,
      // The time that is left when the page is printed.
      ':has(> * > [role="timer"])',
      ".leads-app_details:has(> .emptyState)",
      ".modalOverlayMenu",
      ".talkNowPopup",
    ].join(", ")]: { display: "none !important" },
    ".lead-row_text > *": { whiteSpace: "normal !important" },
    ".listing": { height: "auto !important", overflow: "visible !important" },
    ".dayband, .timeband": { position: "static !important" },
    // The mark before a time would leave the name of the day alone at the end of a page.
    ":has(+ .timeband)": { breakAfter: "avoid" },
    ".flexcard": { breakInside: "avoid" },
    ".print-logo": { display: "block", maxHeight: 60 },
  },
  "@media not print": {
    ".print-logo, .print-legend, .print-timeband, .print-day": { display: "none" },
  },
});

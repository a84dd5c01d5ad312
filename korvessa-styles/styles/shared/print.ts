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
      ".message_reply",
      ".message_controls",
      ".loading-wrapper",
      ".new-message",
      ".board_search-toggle",
      ".inbox_new",
      ".chat_to-end",
      // Beside an open conversation stand all the others, and without one the word to choose one.
      ".board_index:has(+ .board_open > .article)",
      ".board_open:has(> .emptyState)",
      ".inbox_list:has(+ .inbox_open:not(.m-empty))",
      ".inbox_open.m-empty",
    ].join(", ")]: { display: "none !important" },
    // Firefox cuts through whatever stands in a grid.
    ".layouts-widget-wrap": { display: "block !important" },
    ".lead-row_text > *": { whiteSpace: "normal !important" },
    ".listing": { height: "auto !important", overflow: "visible !important" },
    // On paper nobody can scroll to what was written before.
    ".inbox, .inbox_open, .chat, .chat_body, .chat_body > .chat_lines, .chat_lines": {
      display: "block !important",
      position: "static !important",
      height: "auto !important",
      overflow: "visible !important",
    },
    ".board": { display: "block !important" },
    ".message_body": { breakInside: "avoid" },
    ".dayband, .timeband": { position: "static !important" },
    // The mark before a time would leave the name of the day alone at the end of a page.
    ":has(+ .timeband)": { breakAfter: "avoid" },
    ".flexcard": { breakInside: "avoid" },
    ".print-logo": { display: "block", maxHeight: 60 },
  },
  "@media not print": {
    ".print-logo, .print-legend, .print-timeband, .print-day, .print-rest": { display: "none" },
  },
});

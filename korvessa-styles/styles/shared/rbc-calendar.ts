/*
 * Fits the calendar's own classes to the widget's settings. One text colour is worked out first
 * and then thinned for the grid lines and for days outside the range, while events take the
 * button's ground and the toolbar uses the page's CSS variables. The result is a bare rule for an
 * element around the calendar.
 */
import { linkColor } from "korvessa-styles/styles/look";
import type { Rule, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import { calc } from "korvessa-styles/styles/utils";
import { rgba } from "korvessa-vendor/polished";

/**
 * Becomes one selector list, "& .rbc-month-view, & .rbc-month-row" and so on; each name needs its
 * own "&" to stay below the parent. A name added here gets the line colour without another change.
 */
const LINES = [
  "month-view",
  "month-row",
  "day-bg",
  "header",
  "time-view",
  "time-header",
  "time-header-content",
  "time-content",
  "timeslot-group",
  "day-slot",
  "time-slot",
]
  .map((name) => `& .rbc-${name}`)
  .join(", ");

/** The month, week and day calendar. */
export function rbcCalendarStyles(context: StyleContext): Rule {
  const { settings } = context;
  // It is also handed to rgba, so it has to be a colour that can be parsed and not a CSS variable.
  const color = smartColor(context);
  // Only the colour of the lines is set here, not their width or style. The active toolbar button
  // repeats its look for hover and focus, so that the fainter tint of the general hover rule does
  // not take over.
  return {
    color,
    fontFamily: settings.fontFamily,
    fontSize: settings.fontSize,
    [LINES]: { borderColor: rgba(color, 0.15) },
    "& .rbc-time-content > * + * > *": { borderColor: rgba(color, 0.15) },
    "& .rbc-header": { padding: "8px 3px", fontWeight: "600" },
    "& .rbc-off-range": { opacity: 0.4 },
    "& .rbc-off-range-bg": { background: rgba(color, 0.04) },
    "& .rbc-today": { backgroundColor: "var(--tint)" },
    "& .rbc-current-time-indicator": { height: 2, backgroundColor: "var(--danger)" },
    "& .rbc-time-header .rbc-allday-cell, & .rbc-time-header .rbc-row-bg": { minHeight: 0 },
    "& .rbc-event": {
      padding: "4px 6px",
      backgroundColor: settings.buttonBackgroundColor,
      // The ground between them tells neighbours apart.
      border: "1px solid var(--ground)",
      borderRadius: settings.borderRadius,
      color: "var(--on-accent)",
      fontSize: calc(`${settings.fontSize} - 1`),
    },
    "& .rbc-toolbar": {
      gap: 8,
      marginBottom: 12,
      fontSize: settings.fontSize,
      "& button": {
        minHeight: "var(--touch)",
        borderColor: "var(--line-strong)",
        color: "inherit",
        "&:hover, &:focus": {
          borderColor: "var(--line-strong)",
          backgroundColor: "var(--tint)",
          color: "inherit",
        },
        "&.rbc-active, &.active": {
          "&, &:hover, &:focus": {
            backgroundColor: "var(--tint-strong)",
            boxShadow: "none",
            color: "inherit",
          },
        },
      },
      "& .rbc-toolbar-label": { fontWeight: "600" },
      "&.m-mobile": {
        flexDirection: "row",
        flexWrap: "nowrap",
        "& button": { flex: "none", whiteSpace: "nowrap" },
      },
    },
    "& .rbc-event-label": { fontSize: calc(`${settings.fontSize} - 3`) },
    "& .rbc-show-more": { background: "transparent", color: linkColor(context) },
  };
}

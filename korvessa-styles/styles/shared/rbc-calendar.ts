import type { Rule, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import { calc } from "korvessa-styles/styles/utils";
import { rgba } from "korvessa-vendor/polished";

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
  const color = smartColor(context);
  return {
    color,
    fontFamily: settings.fontFamily,
    fontSize: settings.fontSize,
    [LINES]: { borderColor: rgba(color, 0.15) },
    "& .rbc-header": { padding: "8px 3px", fontWeight: "600" },
    "& .rbc-off-range": { opacity: 0.4 },
    "& .rbc-off-range-bg": { background: rgba(color, 0.04) },
    "& .rbc-today": { backgroundColor: rgba(settings.buttonBackgroundColor ?? color, 0.1) },
    "& .rbc-current-time-indicator": { backgroundColor: settings.buttonBackgroundColor },
    "& .rbc-event": {
      padding: "4px 6px",
      backgroundColor: settings.buttonBackgroundColor,
      border: "none",
      borderRadius: settings.borderRadius,
      color: settings.buttonColor,
      fontSize: calc(`${settings.fontSize} - 1`),
    },
    "& .rbc-event-label": { fontSize: calc(`${settings.fontSize} - 3`) },
    "& .rbc-show-more": { background: "transparent", color: settings.linkFontColor },
  };
}

export default rbcCalendarStyles;

import button from "korvessa-styles/styles/shared/button";
import standardForms from "korvessa-styles/styles/shared/forms";
import label from "korvessa-styles/styles/shared/label";
import person from "korvessa-styles/styles/shared/person";
import rbcCalendarStyles from "korvessa-styles/styles/shared/rbc-calendar";
import { recordContainer, recordFrame, recordSection } from "korvessa-styles/styles/shared/record-page";
import responsePicker from "korvessa-styles/styles/shared/response-picker";
import richTextEditorStyles from "korvessa-styles/styles/shared/rich-text-editor";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import { rgba } from "korvessa-vendor/polished";

/** Where members arrange a meeting among themselves: with whom, when, and about what. */
function newPrvMeeting(context: StyleContext): SheetDefinition {
  const { borderRadius, buttonBackgroundColor, buttonColor } = context.settings;
  const color = smartColor(context);
  return {
    "@global": { ".group-layout": {} },
    section: recordSection(context),
    container: {
      extend: recordContainer(context),
      "& .rbc-calendar": {
        extend: rbcCalendarStyles(context),
        "& .blocked-period": { backgroundColor: rgba(color, 0.12), color },
      },
    },
    ...recordFrame(context),
    ...button(context),
    ...label(context),
    ...person(context),
    ...responsePicker(context),
    form: { extend: [standardForms(context), richTextEditorStyles(context)] },
    recipients: { display: "flex", flexWrap: "wrap", gap: 15, margin: 0, padding: 0, listStyle: "none" },
    recipientRemove: { cursor: "pointer", opacity: 0.6, "&:hover": { opacity: 1 } },
    days: {
      display: "flex",
      alignItems: "center",
      justifyContent: "space-between",
      marginBottom: 10,
      fontWeight: "600",
      "& .m-inactive": { opacity: 0.3 },
    },
    timeSlots: { display: "grid", gap: 8, margin: 0, padding: 0, listStyle: "none" },
    timeSlot: {
      boxSizing: "border-box",
      width: "100%",
      minHeight: 44,
      padding: "0 12px",
      background: "transparent",
      border: `1px solid ${rgba(color, 0.25)}`,
      borderRadius,
      color,
      cursor: "pointer",
      "&.m-highlighted": { borderColor: buttonBackgroundColor },
      "&.m-active": {
        backgroundColor: buttonBackgroundColor,
        borderColor: buttonBackgroundColor,
        color: buttonColor,
      },
    },
    timeSlotBusy: { padding: "8px 12px", opacity: 0.6 },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(newPrvMeeting);

import button from "korvessa-styles/styles/shared/button";
import { dataTableStyles } from "korvessa-styles/styles/shared/data-table";
import emptyState from "korvessa-styles/styles/shared/empty-state";
import standardForms from "korvessa-styles/styles/shared/forms";
import label from "korvessa-styles/styles/shared/label";
import link from "korvessa-styles/styles/shared/link";
import { recordContainer, recordFrame, recordSection } from "korvessa-styles/styles/shared/record-page";
import responsePicker from "korvessa-styles/styles/shared/response-picker";
import richTextEditorStyles from "korvessa-styles/styles/shared/rich-text-editor";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import { rgba } from "korvessa-vendor/polished";

/** Where members look after their own profile. */
function personEdit(context: StyleContext): SheetDefinition {
  const { borderWidth, borderStyle, borderRadius, portraitShape, subheadingFontSize } = context.settings;
  const frame = {
    borderWidth,
    borderStyle,
    borderColor: context.userSettings.borderColor ?? rgba(smartColor(context), 0.15),
    borderRadius,
  };
  return {
    "@global": { ".group-layout": {} },
    section: recordSection(context),
    container: { extend: recordContainer(context), "& .data-table": dataTableStyles(context) },
    ...recordFrame(context),
    form: { extend: [standardForms(context), richTextEditorStyles(context)] },
    // Photo, password, notifications, credits and wishes each stand in such a box.
    group: { ...frame, marginBottom: 20, padding: 20 },
    groupTitle: { margin: "0 0 15px", fontSize: subheadingFontSize },
    photo: { width: 120, height: 120, borderRadius: portraitShape, objectFit: "cover" },
    wantToMeetList: { margin: 0, padding: 0, listStyle: "none", textAlign: "left" },
    wantToMeetItem: {
      ...frame,
      display: "flex",
      alignItems: "center",
      gap: 12,
      marginBottom: 6,
      padding: 10,
      "& img": { width: 38, height: 38, borderRadius: portraitShape, objectFit: "cover" },
    },
    dragHandle: { cursor: "grab", opacity: 0.5, touchAction: "none" },
    ...button(context),
    ...emptyState(context),
    ...label(context),
    ...link(context),
    ...responsePicker(context),
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(personEdit);

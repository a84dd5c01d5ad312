/*
 * Styles the page on which members edit their profile: the shared record page outside, forms and
 * rich text editor within it, and rules for the boxes and the list of people to meet. One frame,
 * worked out first, goes around both the boxes and the list items, so they change together. Sheets
 * for buttons, labels, links and the response picker are spread in near the end, so a rule of the
 * same name there replaces one above it whole.
 */
import button from "korvessa-styles/styles/shared/button";
import { dataTableStyles } from "korvessa-styles/styles/shared/data-table";
import { emptyState } from "korvessa-styles/styles/shared/empty-state";
import standardForms from "korvessa-styles/styles/shared/forms";
import label from "korvessa-styles/styles/shared/label";
import link from "korvessa-styles/styles/shared/link";
import { recordContainer, recordFrame, recordSection } from "korvessa-styles/styles/shared/record-page";
import { responsePicker } from "korvessa-styles/styles/shared/response-picker";
import { richTextEditorStyles } from "korvessa-styles/styles/shared/rich-text-editor";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import { rgba } from "korvessa-vendor/polished";

/** Forms are as wide here as at a booth. */
const FORM_WIDTH = 800;

/** Where members look after their own profile. */
function personEdit(context: StyleContext): SheetDefinition {
  const { borderWidth, borderStyle, borderRadius, portraitShape, subheadingFontSize } = context.settings;
  // The border colour is the user's, unless it is null or undefined; then it is the smart colour
  // at 15% opacity.
  const frame = {
    borderWidth,
    borderStyle,
    borderColor: context.userSettings.borderColor ?? rgba(smartColor(context), 0.15),
    borderRadius,
  };
  // FORM_WIDTH caps boxes, list and empty state alike, so they end at the same width. In a list
  // item the link takes the room that is left; minWidth 0 lets it and its text shrink below their
  // content, or a long name would widen the row past its box, and overflowWrap breaks such a name.
  // With a 44 pixel picture and 10 of padding above and below, an item is at least 64 high before
  // its border. touchAction none keeps the browser from scrolling when a finger drags the handle.
  return {
    "@global": { ".group-layout": {} },
    section: recordSection(context),
    container: { extend: recordContainer(context), "& .data-table": dataTableStyles(context) },
    ...recordFrame(context),
    form: {
      extend: [standardForms(context), richTextEditorStyles(context)],
      "& legend": { textAlign: "left" },
      "& .field.reminder-time": { maxWidth: 160, margin: "0 0 var(--space-3) 26px" },
      // Labels stand above their fields here, the picture above what is said of it.
      "& .field.inline": { display: "block" },
      "& .file-picker_image": {
        width: 96,
        height: 96,
        maxHeight: "none",
        borderRadius: portraitShape,
        objectFit: "cover",
      },
    },
    // Photo, password, notifications, credits and wishes each stand in such a box.
    group: {
      ...frame,
      minWidth: 0,
      maxWidth: FORM_WIDTH,
      margin: "0 0 20px",
      padding: 20,
      "& > .field:last-child": { marginBottom: 0 },
    },
    groupTitle: { margin: "0 0 15px", fontSize: subheadingFontSize, textAlign: "left" },
    wantToMeetList: { maxWidth: FORM_WIDTH, margin: 0, padding: 0, listStyle: "none", textAlign: "left" },
    wantToMeetItem: {
      ...frame,
      display: "flex",
      alignItems: "center",
      gap: 12,
      marginBottom: 6,
      padding: 10,
    },
    wantToMeetLink: {
      display: "flex",
      flex: 1,
      alignItems: "center",
      gap: 12,
      minWidth: 0,
      color: "inherit",
      textDecoration: "none",
      "& img, & .initials": {
        flex: "none",
        width: 44,
        height: 44,
        borderRadius: portraitShape,
        objectFit: "cover",
      },
    },
    wantToMeetText: {
      minWidth: 0,
      overflowWrap: "anywhere",
      "& strong, & small": { display: "block" },
      "& small": { color: "var(--quiet)" },
    },
    dragHandle: {
      padding: "var(--space-2)",
      border: 0,
      background: "none",
      color: "var(--quiet)",
      cursor: "grab",
      touchAction: "none",
    },
    ...button(context),
    emptyState: { extend: emptyState(context).emptyState, maxWidth: FORM_WIDTH },
    ...label(context),
    ...link(context),
    ...responsePicker(context),
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(personEdit);

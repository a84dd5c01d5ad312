import { dataTableStyles } from "korvessa-styles/styles/shared/data-table";
import standardForms from "korvessa-styles/styles/shared/forms";
import lists from "korvessa-styles/styles/shared/lists";
import {
  recordContainer,
  recordFrame,
  recordParts,
  recordSection,
} from "korvessa-styles/styles/shared/record-page";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

/** Where hosts look after a meeting: who has come, its files and videos, its polls, and its live part. */
const meetingSettings = (context: StyleContext): SheetDefinition => ({
  "@global": { ".group-layout": {} },
  section: recordSection(context),
  container: {
    extend: [recordContainer(context), standardForms(context)],
    "& .data-table": dataTableStyles(context),
    "& .unordered-list-node": lists(undefined, 1),
  },
  ...recordFrame(context),
  ...recordParts(context),
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(meetingSettings);

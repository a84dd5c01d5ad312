import { borderOf, columnSidesOf } from "korvessa-styles/styles/building-blocks";
import standardButton from "korvessa-styles/styles/shared/button";
import { dataTableStyles } from "korvessa-styles/styles/shared/data-table";
import standardForms from "korvessa-styles/styles/shared/forms";
import { lists } from "korvessa-styles/styles/shared/lists";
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
  section: { ...recordSection(context), ...borderOf(context.userSettings), ...columnSidesOf(context) },
  container: {
    extend: [recordContainer(context), standardForms(context)],
    "& .data-table": dataTableStyles(context),
    "& .unordered-list-node": lists(undefined, 1),
  },
  ...recordFrame(context),
  ...recordParts(context),
  ...standardButton(context),
  // They look like the tabs of the component kit.
  areas: {
    display: "flex",
    // On most phones all of them are in sight.
    gap: "min(var(--space-6), 4vw)",
    overflowX: "auto",
    marginBottom: "var(--space-5)",
    // A border would be cut off where the row scrolls.
    boxShadow: "inset 0 -1px var(--line)",
    "& a": {
      display: "flex",
      alignItems: "center",
      minHeight: "var(--touch)",
      padding: "0 var(--space-1)",
      borderBottom: "2px solid transparent",
      color: "inherit",
      textDecoration: "none",
      whiteSpace: "nowrap",
      "&:hover, &[aria-current]": { color: "var(--link)" },
      "&[aria-current]": { borderBottomColor: "var(--accent)" },
    },
  },
  area: {
    display: "grid",
    gridTemplateColumns: "minmax(0, 1fr)",
    justifyItems: "start",
    gap: "var(--space-5)",
    maxWidth: 800,
    "& > *": { margin: 0 },
    "& > ul, & > table, & > form": { width: "100%" },
    "& > .unordered-list-node": { marginLeft: 0 },
    // Nor does a list without files keep a gap.
    "& > ul:empty": { display: "none" },
  },
});

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(meetingSettings);

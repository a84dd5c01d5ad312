import { borderOf, columnSidesOf } from "korvessa-styles/styles/building-blocks";
import { maxLayoutWidth } from "korvessa-styles/styles/mixins";
import standardForms from "korvessa-styles/styles/shared/forms";
import { organizationLeadsStyles } from "korvessa-styles/styles/shared/organization-leads";
import {
  recordContainer,
  recordFrame,
  recordParts,
  recordSection,
} from "korvessa-styles/styles/shared/record-page";
import { responsePicker } from "korvessa-styles/styles/shared/response-picker";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Rule, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import variables from "korvessa-styles/styles/variables";
import { rgba } from "korvessa-vendor/polished";

/** A heading at the left, at the right what can be done there. */
const bar: Rule = {
  display: "flex",
  flexWrap: "wrap",
  alignItems: "center",
  justifyContent: "space-between",
  gap: 15,
  marginBottom: 20,
  // Titles stand in the middle of their row, as the buttons do.
  "& > h3, & > h4": { margin: "0 !important" },
};

const card: Rule = {
  boxSizing: "border-box",
  border: "1px solid var(--line)",
  borderRadius: "var(--radius-large)",
};

/** The lists of leads, and beside them the one that is looked at; on phones one in the place of the other. */
const leadsApp: Rule = {
  "& .leads-app_columns": { display: "flex", alignItems: "flex-start", gap: "var(--space-5)" },
  // Beside each other they fill the window, and each scrolls by itself: the list stays where it is.
  "@media screen": {
    "& .leads-app_columns": { height: "max(300px, calc(100dvh - var(--list-top, 0px) - var(--space-7)))" },
    "& .leads-app_list, & .leads-app_details": { maxHeight: "100%" },
  },
  "& .leads-app_list": {
    ...card,
    flex: "2 1 0",
    minWidth: 0,
    overflow: "hidden auto",
    "& > ul": { margin: 0, padding: 0, listStyle: "none" },
    "& li + li": { borderTop: "1px solid var(--line)" },
    "& > .button": { margin: "var(--space-3)" },
  },
  "& .lead-row": {
    display: "flex",
    alignItems: "center",
    gap: "var(--space-3)",
    boxSizing: "border-box",
    width: "100%",
    padding: "var(--space-3) var(--space-4)",
    border: 0,
    background: "none",
    color: "inherit",
    font: "inherit",
    textAlign: "left",
    cursor: "pointer",
    "&:hover": { backgroundColor: "var(--tint)" },
    "&.m-selected": { backgroundColor: "var(--tint-strong)", boxShadow: "inset 3px 0 0 var(--accent)" },
    "& .photo": { width: 44, height: 44, flex: "none", borderRadius: "var(--portrait)", objectFit: "cover" },
    "& small, & .company": { color: "var(--quiet)" },
  },
  "& .lead-row_text small > i": { width: "1.25em", textAlign: "center" },
  "& .lead-row_text": {
    display: "grid",
    gap: 2,
    minWidth: 0,
    "& > *": { overflow: "hidden", textOverflow: "ellipsis", whiteSpace: "nowrap" },
  },
  "& .leads-app_details": {
    ...card,
    flex: "3 1 0",
    minWidth: 0,
    overflowY: "auto",
    padding: "var(--space-5)",
  },
  "& .leads-app_back": { display: "none" },
  "& .scanDetails": {
    "& .scanDetails_info": { padding: "0 0 var(--space-4)", border: 0, backgroundColor: "transparent" },
    "& .scanDetails_name": { margin: "var(--space-2) 0 0" },
  },
  ...maxLayoutWidth(variables.mediaSizes.tablet, {
    "& .leads-app_columns": { height: "auto" },
    "& .leads-app_list, & .leads-app_details": { flex: "1 1 100%", maxHeight: "none" },
    "& .leads-app:not(.has-lead) .leads-app_details, & .leads-app.has-lead .leads-app_list": {
      display: "none",
    },
    "& .leads-app.has-lead > :first-child": { display: "none" },
    "& .leads-app_details .button.leads-app_back": {
      display: "inline-flex",
      marginBottom: "var(--space-3)",
      padding: 0,
    },
  }),
};

/** The staff of a booth, and the figures of what has happened there. */
const booth: Rule = {
  "& .booth-staff_list": {
    margin: "var(--space-3) 0",
    padding: 0,
    listStyle: "none",
    // What can be done with somebody stands below their name, in line with it.
    "& li": {
      display: "grid",
      gridTemplateColumns: "40px minmax(0, 1fr) auto",
      alignItems: "center",
      gap: "var(--space-1) var(--space-3)",
      padding: "var(--space-3) 0",
    },
    "& .booth-staff_calls": { display: "flex", alignItems: "center", gap: 4, gridColumn: 2 },
    "& .booth-staff_question": { display: "flex", gridColumn: "2 / -1", gap: "var(--space-2)" },
    "& li > .m-tertiary": { gridColumn: 3, padding: 0 },
    "& li + li": { borderTop: "1px solid var(--line)" },
    "& .photo": { width: 40, height: 40, flex: "none", borderRadius: "var(--portrait)", objectFit: "cover" },
    "& .name": { display: "grid", gridTemplateColumns: "minmax(0, 1fr)", gridColumn: "2 / -1" },
    "& small": { color: "var(--quiet)" },
  },
  "& .booth-metrics_bar": {
    display: "flex",
    flexWrap: "wrap",
    alignItems: "flex-end",
    gap: "var(--space-3)",
    marginBottom: "var(--space-5)",
    "& .field": { width: "auto", margin: 0 },
  },
  "& .booth-metrics_tables": {
    display: "grid",
    gridTemplateColumns: "repeat(auto-fit, minmax(min(100%, 440px), 1fr))",
    alignItems: "start",
    gap: "var(--space-6)",
    "& > *": { minWidth: 0 },
    "& h4": { margin: "0 0 var(--space-2)" },
    "& th": { whiteSpace: "normal" },
    "& th:has(h4)": { padding: "0 0 var(--space-2)" },
  },
  // Below the chart: at the left its table to take along, at the right what it can show.
  "& .dashboard-history-metrics": {
    display: "grid",
    gridTemplateColumns: "minmax(0, 1fr) auto",
    alignItems: "start",
    gridColumn: "1 / -1",
  },
  "& .dashboard-history-metrics_header": { display: "contents" },
  "& .dashboard-history-metrics_graph, & .dashboard-history-metrics_header > :first-child": {
    gridColumn: "1 / -1",
  },
  "& .dashboard-history-metrics_device-filter": { gridArea: "3 / 2" },
};

const counted = (name: string, gridArea: string): Rule => ({
  gridArea,
  whiteSpace: "nowrap",
  "&:before": { content: `"${name} "`, color: "var(--quiet)" },
});

/**
 * On phones and upright tablets a visitor is a row of its own: who they are, and below it what they have looked at. As a
 * table they would reach over the edge there, with the button for what can be done.
 */
const visits: Rule = {
  ...maxLayoutWidth(variables.mediaSizes.tabletX, {
    "& thead": { display: "none" },
    "& tbody tr": {
      display: "grid",
      gridTemplateColumns: "32px repeat(4, auto) 1fr var(--touch)",
      gridTemplateAreas: `
      "photo name name name name name menu"
      "photo company company company company company menu"
      ". visits documents videos clicks clicks clicks"
      ". since since since since since since"`,
      gap: "2px 10px",
      padding: "var(--space-3) 0",
      borderBottom: "1px solid var(--line)",
    },
    "& tbody td": { width: "auto", padding: 0, border: 0, textAlign: "left", fontSize: "var(--text-s)" },
    "& .photo": { gridArea: "photo" },
    "& .name": { gridArea: "name", fontSize: "inherit", fontWeight: 600 },
    "& .company": { gridArea: "company" },
    "& .visit-count": counted("Visits", "visits"),
    "& .document-views-count": counted("Documents", "documents"),
    "& .video-views-count": counted("Videos", "videos"),
    "& .click-count": counted("Clicks", "clicks"),
    "& .created-at": counted("First visit", "since"),
    "& .context-menu": { gridArea: "menu" },
  }),
  // Two figures in a line where four have no room.
  ...maxLayoutWidth("360px", {
    "& tbody tr": {
      gridTemplateAreas: `
        "photo name name name name name menu"
        "photo company company company company company menu"
        ". visits documents documents documents documents documents"
        ". videos clicks clicks clicks clicks clicks"
        ". since since since since since since"`,
    },
  }),
};

/** Where exhibitors look after their booth: its files, polls, leads, visits and calls. */
function organizationSettings(context: StyleContext): SheetDefinition {
  const line = `1px solid ${rgba(smartColor(context), 0.15)}`;
  return {
    "@global": { ".group-layout": {} },
    section: { ...recordSection(context), ...borderOf(context.userSettings), ...columnSidesOf(context) },
    container: {
      extend: [recordContainer(context), standardForms(context), organizationLeadsStyles(context)],
      ...leadsApp,
      ...booth,
      "& .data-table .photo > *": {
        // Else a table without room makes a dot of it.
        maxWidth: "none",
        width: 32,
        height: 32,
        borderRadius: "var(--portrait)",
        fontSize: 12,
        verticalAlign: "middle",
      },
      "& .data-table tbody tr": { cursor: "pointer" },
      "& .data-table:has(.visit-count)": visits,
      "& .data-table td": { verticalAlign: "middle" },
      "& .help-icon": { color: "var(--quiet)" },
      "& .t-align-right": { textAlign: "right" },
    },
    ...recordFrame(context),
    ...recordParts(context),
    ...responsePicker(context),
    orgsFiles: { marginBottom: 30 },
    orgsFiles_header: bar,
    orgFiles_info: { marginBottom: "var(--space-4)" },
    orgsPolls: { maxWidth: 800, marginBottom: 30 },
    orgsPolls_header: bar,
    newPollForm: { marginBottom: "var(--space-5)" },
    orgsTalkNow: {
      marginBottom: 30,
      "& .header-talk-now": { marginBottom: "var(--space-4)" },
      "& .m-calls": {
        "& td": { cursor: "default" },
        "& th:has(i)": { cursor: "pointer", whiteSpace: "nowrap" },
        // On phones each call is a row of two lines: who and what became of it, above when and how long.
        ...maxLayoutWidth(variables.mediaSizes.mobile, {
          "& thead": { display: "none" },
          "& tbody tr": {
            display: "grid",
            gridTemplateColumns: "1fr auto",
            gridTemplateAreas: '"caller outcome" "time length" "staff staff"',
            gap: "2px 10px",
            padding: "var(--space-3) 0",
            borderBottom: "1px solid var(--line)",
          },
          "& tbody td": { padding: 0, border: 0, "&:empty": { display: "none" } },
          "& .calls_caller": { gridArea: "caller", fontWeight: 600 },
          "& .calls_staff": { gridArea: "staff", "&:before": { content: '"With "' } },
          "& .calls_time": { gridArea: "time", color: "var(--quiet)" },
          "& .calls_length": { gridArea: "length", color: "var(--quiet)", textAlign: "right" },
          "& .calls_outcome": { gridArea: "outcome", textAlign: "right" },
        }),
      },
    },
    orgsTalkNow_header: bar,
    leadsCardsTableHeader: {
      ...bar,
      "& .leads-select": { display: "flex", alignItems: "center", gap: 10 },
      "& .leads-search-and-export-container": { display: "flex", flexWrap: "wrap", gap: 15 },
    },
    search: { position: "relative", minWidth: 180 },
    verticalSeparator: {
      alignSelf: "stretch",
      borderLeft: line,
      ...maxLayoutWidth(variables.mediaSizes.mobile, { display: "none" }),
    },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(organizationSettings);

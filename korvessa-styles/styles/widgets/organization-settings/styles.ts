import standardForms from "korvessa-styles/styles/shared/forms";
import organizationLeadsStyles from "korvessa-styles/styles/shared/organization-leads";
import {
  recordContainer,
  recordFrame,
  recordParts,
  recordSection,
} from "korvessa-styles/styles/shared/record-page";
import responsePicker from "korvessa-styles/styles/shared/response-picker";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Rule, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import { smartColor } from "korvessa-styles/styles/utils/helpers";
import { rgba } from "korvessa-vendor/polished";

/** A heading at the left, at the right what can be done there. */
const bar: Rule = {
  display: "flex",
  flexWrap: "wrap",
  alignItems: "center",
  justifyContent: "space-between",
  gap: 15,
  marginBottom: 20,
};

/** Where exhibitors look after their booth: its files, polls, leads, visits and calls. */
function organizationSettings(context: StyleContext): SheetDefinition {
  const line = `1px solid ${rgba(smartColor(context), 0.15)}`;
  return {
    "@global": { ".group-layout": {} },
    section: recordSection(context),
    container: {
      extend: [recordContainer(context), standardForms(context), organizationLeadsStyles(context)],
      "& .help-icon": { opacity: 0.6 },
      "& .t-align-right": { textAlign: "right" },
    },
    ...recordFrame(context),
    ...recordParts(context),
    ...responsePicker(context),
    orgsFiles: { marginBottom: 30 },
    orgsFiles_header: bar,
    orgFiles_info: { marginBottom: "var(--space-4)" },
    orgsPolls: { marginBottom: 30 },
    orgsPolls_header: bar,
    newPollForm: { marginBottom: 30, paddingBottom: 30, borderBottom: line },
    orgsTalkNow: { marginBottom: 30 },
    leadsCardsTableHeader: {
      ...bar,
      "& .leads-select": { flex: "0 1 220px" },
      "& .leads-search-and-export-container": { display: "flex", flexWrap: "wrap", gap: 15 },
    },
    search: { position: "relative", minWidth: 180 },
    verticalSeparator: { alignSelf: "stretch", borderLeft: line },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(organizationSettings);

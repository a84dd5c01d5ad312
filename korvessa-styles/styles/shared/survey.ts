/*
 * Supplies the survey styles in four pieces: a page-wide rule that stacks pie charts and their
 * summaries at the mobile size, a container rule composed of shared ones, a sheet of named parts,
 * and adjustments for an organisation's page. The container and the sheet draw on the context. The
 * other two take it but ignore it, so their result is the same for every theme.
 */
import { maxWidth } from "korvessa-styles/styles/mixins";
import button from "korvessa-styles/styles/shared/button";
import { chartStyles } from "korvessa-styles/styles/shared/charts";
import { emptyState } from "korvessa-styles/styles/shared/empty-state";
import forms from "korvessa-styles/styles/shared/forms";
import heading from "korvessa-styles/styles/shared/heading";
import { pollCardStyles } from "korvessa-styles/styles/shared/poll-card";
import type { Rule, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";
import variables from "korvessa-styles/styles/variables";
import { rgba } from "korvessa-vendor/polished";

/** What a page needs around its surveys. */
export const surveyGlobal = (_context: StyleContext): Rule => ({
  ".group-layout": maxWidth(variables.mediaSizes.mobile, {
    "& .widget-survey .flexcard_result-wrap.m-pie-chart": {
      flexDirection: "column",
      "& > .flexcard_chart-summary": { flex: "none" },
    },
  }),
});

/**
 * Given to `extend` as a list and not spread together: in a spread, a selector that two of them
 * share would keep only the later block.
 */
export const surveyContainer = (context: StyleContext): Rule => ({
  extend: [heading(context), forms(context), chartStyles(context)],
});

/** The parts of questions, their answers and results. */
export function surveyGeneral(context: StyleContext): SheetDefinition {
  // A selected answer is tinted with `activeBackgroundColor`, or with the button colour where that
  // is null or undefined. With only "#336699" for buttons, its border is #336699 and its ground
  // rgba(51,102,153,0.1).
  const { fontColor, borderRadius, buttonBackgroundColor, activeBackgroundColor } = context.settings;
  // Built once for two uses: its parts go into the sheet, and the three survey buttons extend its
  // `button`, so a change there reaches them too.
  const standard = button(context);
  // Later keys win: a part named below replaces one of the same name from either spread, and
  // `emptyState` replaces one from the buttons.
  return {
    ...standard,
    ...emptyState(context),
    pollsList: {
      display: "grid",
      gap: 20,
      margin: 0,
      padding: 0,
      listStyle: "none",
      "& .poll": pollCardStyles(context),
    },
    surveyField: { display: "grid", gap: "var(--space-2)" },
    answers: { display: "grid", gap: 8, margin: 0, padding: 0, listStyle: "none" },
    answer: {
      display: "flex",
      alignItems: "center",
      gap: 10,
      minHeight: 44,
      padding: "5px 12px",
      border: `1px solid ${rgba(fontColor, 0.2)}`,
      borderRadius,
      cursor: "pointer",
      "&.m-selected": {
        borderColor: buttonBackgroundColor,
        backgroundColor: rgba(activeBackgroundColor ?? buttonBackgroundColor, 0.1),
      },
    },
    answerOrder: { fontWeight: "600" },
    answerText: { flex: "1 1 0", overflowWrap: "anywhere" },
    surveyButtonContainer: { display: "flex", flexWrap: "wrap", gap: 10 },
    buttonSubmit: { extend: standard.button },
    buttonSeeResults: { extend: standard.button },
    buttonCTA: { extend: standard.button },
    changeAnswerCTA: { margin: 0 },
    resultsHeading: { margin: 0, fontSize: "var(--text-m)" },
    loginState: { textAlign: "center" },
  };
}

/** Surveys inside the page of an organisation. */
export const surveyDetailPage = (_context: StyleContext): Rule => ({
  "& .widget-survey": { padding: 0, "& .poll": { marginBottom: 15 } },
});

import { backgroundOf, boxOf, contentBoxOf, fontFor, fontOf } from "korvessa-styles/styles/building-blocks";
import { chartStyles as standardCharts } from "korvessa-styles/styles/shared/charts";
import { messageLike } from "korvessa-styles/styles/shared/message-like";
import { inEveryTheme } from "korvessa-styles/styles/style-module";
import type { Parts, Rule, SheetDefinition, StyleContext } from "korvessa-styles/styles/style-module";

/** The answers to one survey, large enough to be read from the last row. */
function surveyResults(context: StyleContext, parts: Parts<{ chart: Rule }> = context): SheetDefinition {
  const { settings } = parts;
  const { fontColor, lineHeight } = settings;
  // The wide margins are for a screen on a stage.
  const narrow: Rule = context.isMobile
    ? { margin: 0, padding: "var(--space-3)", width: "auto", minWidth: 0 }
    : {};
  return {
    "@global": { ".group-layout": {} },
    section: { ...backgroundOf(settings), ...boxOf(settings), ...narrow },
    container: {
      ...contentBoxOf(settings),
      ...narrow,
      position: "relative",
      textAlign: "left",
      ...messageLike(settings),
    },
    fullScreenResults: {
      extend: parts.chart ?? standardCharts(context),
      ...fontOf(settings),
      color: fontColor,
      "& .flexcard_results + .flexcard_results": { marginTop: 60 },
      "& .flexcard_result-question": {
        ...fontFor("heading", settings),
        marginBottom: 60,
        color: fontColor,
      },
      "& .flexcard_result-entries": {
        // The markers stand within the page.
        paddingLeft: "1.2em",
        listStyle: "circle",
        "& li": { display: "list-item" },
        "& li span": { display: "inline-flex", lineHeight: lineHeight && `${lineHeight} !important` },
      },
      // The hall reads along while a moderator hides something.
      "& .m-hidden .flexcard_result-entry": {
        backgroundColor: "var(--line-strong)",
        opacity: 1,
        // The colour itself is also that of the bar.
        WebkitTextFillColor: "transparent",
        textDecoration: "none",
        userSelect: "none",
      },
      "& .flexcard_result-wrap.m-pie-chart .flexcard_result-chart": {
        width: "min(400px, 100%)",
        height: "auto",
      },
      // The answers stand beside the bars, or below them where the page is narrow.
      "& .flexcard_result-wrap.m-horizontal-bar-chart": {
        flexFlow: "row wrap",
        alignItems: "center",
        gap: "20px 30px",
        "& .flexcard_result-chart": { flex: "3 1 300px", width: "auto", marginBottom: 0 },
        "& .flexcard_chart-summary": { flex: "2 1 200px" },
      },
    },
  };
}

export const { GREENCON, BIG_BUSINESS, BLUE_ROCK, FUTURE_TECH } = inEveryTheme(surveyResults);

import { fontFor } from "korvessa-styles/styles/building-blocks";
import { linkColor } from "korvessa-styles/styles/look";
import { buttonReset } from "korvessa-styles/styles/mixins";
import type { Rule, StyleContext } from "korvessa-styles/styles/style-module";
import { rgba } from "korvessa-vendor/polished";

/** The results of surveys and polls inside a card. */
export const chartStyles = (context: StyleContext): Rule => ({
  "& .flexcard_result-wrap": {
    display: "flex",
    flexDirection: "column",
    "&.m-pie-chart": {
      flexFlow: "row wrap",
      alignItems: "center",
      gap: 20,
      "& .flexcard_result-chart": { flex: "none", width: 160, height: 160 },
      "& .flexcard_chart-summary": { flex: "1 1 170px" },
    },
    "&.m-horizontal-bar-chart .flexcard_result-chart": { width: "100%", marginBottom: 15 },
    "&.m-wordcloud": { display: "block" },
  },
  "& .flexcard_chart-summary": { minWidth: 0 },
  "& .flexcard_chart-summary-color": {
    display: "inline-block",
    width: "0.75em",
    height: "0.75em",
    borderRadius: "50%",
  },
  "& .flexcard_chart-summary-percentage": { display: "inline-block", minWidth: "3em" },
  "& .flexcard_chart-summary-answer": { opacity: 0.8 },
  "& .flexcard_result-entry": {
    padding: 10,
    borderRadius: 3,
    backgroundColor: rgba(context.theme.colors.fontColor, 0.07),
  },
  "& .flexcard_result-other-entries": {
    ...fontFor("link", context.settings),
    lineHeight: undefined,
    color: linkColor(context),
    cursor: "pointer",
  },
  "& .flexcard_result-control": {
    ...buttonReset(),
    display: "inline-flex",
    color: context.settings.fontColor,
    cursor: "pointer",
    opacity: 0.45,
    "&:hover, &.m-active": { opacity: 1 },
  },
  "& .flexcard_result-controls": { minWidth: 75 },
});

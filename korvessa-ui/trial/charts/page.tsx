/*
 * Draws two survey charts, a word cloud and a dashboard chart from figures written down here, so
 * that the same address gives the same data on each load. The theme from the address yields a
 * style context, from which the page's styles and those of the charts are made before rendering.
 * The ids in the labels, the summary and the statistics have to agree, as they are the only link
 * between a figure and its name.
 */
import { openCache } from "imports/startup/client/open-cache";
import store from "imports/ui/store";
import "korvessa-collections/collections/first";
import "korvessa-styles/base/index.css";
import { wrapper } from "korvessa-styles/styles/global/styles";
import { chartStyles } from "korvessa-styles/styles/shared/charts";
import { styleContextFor } from "korvessa-styles/styles/testing";
import WordCloud from "korvessa-ui/components/shared/charts/word-cloud";
import { StatsDashboardChartStat } from "korvessa-ui/components/shared/dashboard/stats-dashboard-chart-stat";
import { SurveyChart } from "korvessa-ui/components/shared/surveys/charts";
import { getCssStyles } from "korvessa-ui/composers/with-widget-data/get-css-styles-builder";
import { chartDrawer } from "korvessa-ui/containers/shared/dashboard/statistic-charts";
import moment from "korvessa-utilities/common/dates";
import { THEMES } from "korvessa-utilities/constants/themes";
import "korvessa-vendor/fontawesome-free/index.css";
import "korvessa-vendor/fonts/index.css";
import { createRoot } from "korvessa-vendor/react-dom/client";
import { Provider } from "korvessa-vendor/react-redux";

/** The results of polls and the figures of a dashboard: `?theme=BLUE_ROCK`. */
const asked = new URLSearchParams(location.search).get("theme");
/**
 * A name that is not exactly one of the THEMES values gives GREENCON.
 */
const theme = Object.values(THEMES).find((name) => name === asked) ?? "GREENCON";
const context = styleContextFor(undefined, { theme, isMobile: innerWidth < 600 });
getCssStyles({ jssStyles: wrapper(context), stylesId: "page", stylesVersion: 1 });
/**
 * Unlike the page's styles above, this result is kept, because main takes its "polls" class from
 * it. It may be undefined, hence the optional call there.
 */
const css = getCssStyles({ jssStyles: { polls: chartStyles(context) }, stylesId: "polls", stylesVersion: 1 });
openCache();

/**
 * The _id of a label is its key in the summary. "swim" has no entry there, which gives the charts
 * an option without a single answer.
 */
const LABELS = [
  { _id: "walk", name: "On foot", color: "#2f6f5e" },
  { _id: "ride", name: "By bicycle", color: "#e4a213" },
  { _id: "swim", name: "Nobody chose this", color: "#a3473a" },
];
/**
 * "way" is the name of the question passed to SurveyChart. The percentages belong to the counts:
 * 12 of 20 answers are 60, 8 of 20 are 40.
 */
const summary = { way: { walk: { count: 12, percentage: 60 }, ride: { count: 8, percentage: 40 } } };
const instance = { _id: "poll", summary };

const day = moment("2027-03-01");
/**
 * add changes the moment it is called on, so without clone every step would move day itself, which
 * is also the chart's startDate. The forty dates run from 1 March to 9 April, and the wave keeps
 * the values between 5 and 35.
 */
const visits = Array.from({ length: 40 }, (_, at) => ({
  date: day.clone().add(at, "days").toDate(),
  value: Math.round(20 + 15 * Math.sin(at / 3)),
}));
/**
 * Each type is also a key of the result passed below, where the unique visits cover just the first
 * ten days, so the two series differ in length.
 */
const STATISTICS = [
  { type: "BOOTH_TOTAL_VISITS_BY_DAY", context: "BOOTH_VISITS", subContext: "TOTAL" },
  { type: "BOOTH_UNIQUE_VISITS_BY_DAY", context: "BOOTH_VISITS", subContext: "UNIQUE" },
] as const;
/**
 * Equal weights, such as Shade and Water at 5, and a text with a space are among the cases the
 * cloud has to place.
 */
const WORDS = { Benches: 9, Trees: 7, Shade: 5, Water: 5, "Fewer cars": 4, Lights: 2, Music: 1, Ferries: 1 };

createRoot(document.body.appendChild(document.createElement("div"))).render(
  <Provider store={store}>
    <main {...css?.("polls")} style={{ maxWidth: 760, padding: 16 }}>
      {["PIE_CHART", "HORIZONTAL_BAR"].map((chartType) => (
        <SurveyChart
          key={chartType}
          surveyInstance={instance}
          question={{ name: "way", chartType }}
          labels={LABELS}
        />
      ))}
      <WordCloud words={Object.entries(WORDS).map(([text, value]) => ({ text, value }))} />
      <StatsDashboardChartStat
        statistics={STATISTICS}
        result={{
          BOOTH_TOTAL_VISITS_BY_DAY: { value: visits },
          BOOTH_UNIQUE_VISITS_BY_DAY: { value: visits.slice(0, 10) },
        }}
        drawer={chartDrawer()}
        startDate={day}
        endDate={moment()}
      />
    </main>
  </Provider>,
);

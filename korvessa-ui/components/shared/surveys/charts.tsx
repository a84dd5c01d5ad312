import { CHART_TYPES } from "korvessa-ui/components/shared/charts/constants";
import type { ChartSettings } from "korvessa-ui/components/shared/charts/source";
import { Delayed } from "korvessa-ui/components/shared/delayed";
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { memberOf } from "korvessa-utilities/common/operation";
import { SURVEY_CHART_TYPES } from "korvessa-utilities/constants/surveys";
import { Suspense } from "korvessa-vendor/react";

const Chart = lazyPart(() => import("korvessa-ui/components/shared/charts/chart"));

/** What a poll asks, as far as its results need it. */
export type Question = Readonly<{
  name?: string | undefined;
  label?: string | undefined;
  chartType?: string | undefined;
  resultType?: string | undefined;
  labelSetId?: string | undefined;
}>;

/** One of the answers among which people choose. */
export type AnswerOption = Readonly<{ _id: string; name: string; color?: string | null | undefined }>;

export type PollInstance = Readonly<{ _id: string; summary?: unknown }>;

/** What has been answered to a question; nothing before the first answer. */
export const summaryFor = ({ summary }: PollInstance, { name = "" }: Question): unknown =>
  memberOf(summary, name);

/** How often an answer was chosen, or by how many percent. */
export const figureOf = (summary: unknown, { _id }: AnswerOption, figure: "count" | "percentage"): number =>
  Number(memberOf(memberOf(summary, _id), figure) ?? 0) || 0;

type Props = Readonly<{
  surveyInstance: PollInstance;
  question: Question;
  labels?: readonly AnswerOption[] | undefined;
  chartOptions?: ChartSettings | undefined;
  showPercentValues?: boolean | undefined;
}>;

/** A small picture beside the legend: it needs no texts of its own. */
const SMALL = { doughnutRadius: "72%", plotSpacePercent: "10", height: "160" };

/** The answers to a poll's question as bars or as a ring. */
export function SurveyChart({
  surveyInstance,
  question,
  labels = [],
  chartOptions,
  showPercentValues = false,
}: Props) {
  const summary = summaryFor(surveyInstance, question);
  if (!summary) return null;
  const isPie = question.chartType === SURVEY_CHART_TYPES.PIE_CHART;
  const figure = showPercentValues ? "percentage" : "count";
  return (
    <Suspense fallback={<Delayed />}>
      <Chart
        {...SMALL}
        {...(isPie && { width: "100%" })}
        {...chartOptions}
        {...(showPercentValues && { numberSuffix: "%" })}
        type={isPie ? CHART_TYPES.CHART_TYPE_DOUGHNUT_2D : CHART_TYPES.CHART_TYPE_BAR_2D}
        data={labels.map((label) => ({
          label: label.name,
          color: label.color,
          value: figureOf(summary, label, figure),
        }))}
      />
    </Suspense>
  );
}

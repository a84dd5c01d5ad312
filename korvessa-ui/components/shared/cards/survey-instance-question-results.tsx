/*
 * Shows the results of one question, as a chart, as SurveyResults, or both. A question with a
 * labelSetId first goes through WithLabels, which adds its labels by position; others are drawn
 * directly. Both ways end in QuestionResults, which decides whether there is enough for a chart.
 */
import { SurveyChart, summaryFor } from "korvessa-ui/components/shared/surveys/charts";
import type { AnswerOption } from "korvessa-ui/components/shared/surveys/charts";
import { SurveyResults } from "korvessa-ui/components/shared/surveys/results";
import type { SurveyResultsProps } from "korvessa-ui/components/shared/surveys/results";
import type { ChartSettings } from "korvessa-ui/components/shared/charts/source";
import { labelsByLabelSetId } from "korvessa-ui/containers/helpers/labels/by-label-set-id-data";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import {
  SURVEY_CHART_TYPES_CONFIG,
  SURVEY_RESULT_TYPES,
  SURVEY_RESULT_TYPES_CONFIG,
} from "korvessa-utilities/constants/surveys";
import { clsx } from "korvessa-vendor/clsx";

type Props = SurveyResultsProps &
  Readonly<{
    labels?: readonly AnswerOption[] | undefined;
    hideTitle?: boolean | undefined;
    /**
     * Holds only if there is a chart; without one the results are drawn all the same, so the place
     * does not stay empty.
     */
    showOnlyChart?: boolean | undefined;
    chartOptions?: ChartSettings | undefined;
  }>;

/**
 * An unset key or one without a class gives undefined, which clsx leaves out.
 */
const classIn = (config: object, key: string | undefined): string | undefined =>
  key ? textOf(memberOf(config, key), "className") : undefined;

function QuestionResults({ hideTitle = false, showOnlyChart = false, chartOptions, ...props }: Props) {
  const { surveyInstance, question, labels = [] } = props;
  const { chartType, resultType } = question;
  // A chart needs labels and a summary. Without labels the summary is not even asked for.
  const hasChart = labels.length > 0 && Boolean(summaryFor(surveyInstance, question));
  return (
    <div className="flexcard_results">
      {!hideTitle && (
        <p className="flexcard_result-question" role="heading" aria-level={3}>
          {question.label}
        </p>
      )}
      <div
        className={clsx(
          "flexcard_result-wrap",
          hasChart && classIn(SURVEY_CHART_TYPES_CONFIG, chartType),
          classIn(SURVEY_RESULT_TYPES_CONFIG, resultType),
        )}
      >
        {hasChart && (
          <div className="flexcard_result-chart">
            <SurveyChart
              {...{ surveyInstance, question, labels, chartOptions }}
              showPercentValues={resultType === SURVEY_RESULT_TYPES.PERCENTAGE}
            />
          </div>
        )}
        {!(showOnlyChart && hasChart) && <SurveyResults {...props} labels={labels} />}
      </div>
    </div>
  );
}

/**
 * Made once for the module. Made during a render, it would be a new component type each time, and
 * React would mount everything below it anew.
 */
const WithLabels = labelsByLabelSetId()()(QuestionResults);

/** The answers as their author has put them. */
export const IN_ORDER = [{ field: "position", order: 1 }] as const;

/** One question of a poll with its results: a chart, and beside it what it means, or what people have written. */
export const SurveyInstanceQuestionResults = (props: Props) => {
  // Without a label set the labels can only come from the caller; if none do, the question gets no
  // chart.
  const { labelSetId, communityId } = props.question;
  return labelSetId ? (
    <WithLabels {...props} {...{ labelSetId, communityId }} sortBy={IN_ORDER} />
  ) : (
    <QuestionResults {...props} />
  );
};

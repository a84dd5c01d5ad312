/*
 * Lists each answer option with its colour, its figure and its name, reading the figures from the
 * question's summary in the same way as the chart does.
 */
import { usualColour } from "korvessa-ui/components/shared/charts/constants";
import { figureOf } from "korvessa-ui/components/shared/surveys/charts";
import type { AnswerOption } from "korvessa-ui/components/shared/surveys/charts";
import { SURVEY_RESULT_TYPES } from "korvessa-utilities/constants/surveys";

type Props = Readonly<{
  /**
   * Only the percentage type shows percentages; any other value, undefined too, shows counts.
   */
  resultType?: string | undefined;
  /**
   * Order matters: an option without a colour gets one by its position, so reordering changes it.
   */
  labels: readonly AnswerOption[];
  /**
   * Options that nobody has chosen show 0.
   */
  summaryForQuestion: unknown;
}>;

/** What the colours of a chart stand for, and the figure of each. */
export const ResultLegend = ({ resultType, labels, summaryForQuestion }: Props) => (
  <ul className="flexcard_chart-summary">
    {labels.map((label, index) => (
      <li key={label._id}>
        <span
          className="flexcard_chart-summary-color"
          style={{ backgroundColor: label.color ?? usualColour(index) }}
        />
        <span className="flexcard_chart-summary-percentage">
          {resultType === SURVEY_RESULT_TYPES.PERCENTAGE
            ? `${figureOf(summaryForQuestion, label, "percentage")}%`
            : figureOf(summaryForQuestion, label, "count")}
        </span>
        <span className="flexcard_chart-summary-answer">{label.name}</span>
      </li>
    ))}
  </ul>
);

/*
 * Picks the component that shows a question's results and hands it everything that any of the
 * possible ones needs. The question's summary is looked up first, and without one only a line
 * saying that there are no results is drawn. Rating questions go by their type, all others by
 * their result type.
 */
import type Attribute from "korvessa-collections/models/profiles/attribute";
import { AnswerList } from "korvessa-ui/components/shared/surveys/answer-list";
import type { ListOptions } from "korvessa-ui/components/shared/surveys/answer-list";
import { summaryFor } from "korvessa-ui/components/shared/surveys/charts";
import type { AnswerOption } from "korvessa-ui/components/shared/surveys/charts";
import { RatingResult } from "korvessa-ui/components/shared/surveys/rating-result";
import { ResultLegend } from "korvessa-ui/components/shared/surveys/result-legend";
import { WordCloudResult } from "korvessa-ui/components/shared/surveys/word-cloud-result";
import type { WordCloudResultOptions } from "korvessa-ui/components/shared/surveys/word-cloud-result";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { memberOf } from "korvessa-utilities/common/operation";
import { ATTRIBUTE_TYPE_RATING } from "korvessa-utilities/constants/attribute-types";
import { SURVEY_RESULT_TYPES } from "korvessa-utilities/constants/surveys";
import type { ComponentType } from "korvessa-vendor/react";

export type SurveyResultsProps = Readonly<{
  surveyInstance: RecordIn<"surveys-instances">;
  question: Attribute;
  /**
   * When left out, the labels of the question's own label set are used.
   */
  labels?: readonly AnswerOption[] | undefined;
  listOptions?: ListOptions | undefined;
  wordCloudOptions?: WordCloudResultOptions | undefined;
  isPreviewMode?: boolean | undefined;
  /** Moderators may also remove answers, where the list does not hide it. */
  enableSurveyAnswerRemove?: boolean | undefined;
}>;

/**
 * One set of props for all renderers, so they can be swapped freely; each takes what it uses and
 * ignores the rest.
 */
type RendererProps = Omit<SurveyResultsProps, "question" | "labels"> &
  Readonly<{
    labels: readonly AnswerOption[];
    resultType: string | undefined;
    questionName: string;
    summaryForQuestion: unknown;
    ratingCount: number | undefined;
  }>;

/**
 * Ratings are missing here because they are chosen by the question's type. A result type without
 * an entry yields undefined, which ends in the message for no results.
 */
const RENDERERS: Readonly<Record<string, ComponentType<RendererProps>>> = {
  [SURVEY_RESULT_TYPES.PERCENTAGE]: ResultLegend,
  [SURVEY_RESULT_TYPES.COUNTS]: ResultLegend,
  [SURVEY_RESULT_TYPES.LIST]: AnswerList,
  [SURVEY_RESULT_TYPES.WORDCLOUD]: WordCloudResult,
};

/** The answers to one question, in the way that its author has chosen. */
export function SurveyResults({
  question,
  labels = question.getLabelSetLabels(),
  listOptions,
  enableSurveyAnswerRemove = true,
  ...rest
}: SurveyResultsProps) {
  // Read from rest and not taken out of it, so that it is still passed on with the spread below.
  const { surveyInstance } = rest;
  const { name = "", resultType, type, ratingCount } = question;
  const summaryForQuestion = summaryFor(surveyInstance, question);
  const isRating = type === ATTRIBUTE_TYPE_RATING;
  // A rating wins over whatever resultType says; a question without a resultType shows the list.
  const Results = isRating ? RatingResult : RENDERERS[resultType ?? SURVEY_RESULT_TYPES.LIST];
  // Whoever takes back the only rating leaves an average of nothing.
  const hasResults = summaryForQuestion && !(isRating && !memberOf(summaryForQuestion, "answersCount"));
  if (!hasResults || !Results)
    return (
      <p className="flexcard_result-none">No {surveyInstance.getSurvey()?.type ?? "poll"} results yet.</p>
    );
  // hideRemoveOption is spread last, so it overrides the list's own option when removal is
  // disabled. When removal is enabled, listOptions pass unchanged and may still hide it. An
  // undefined ratingCount lets RatingResult fall back on 5.
  return (
    <Results
      {...rest}
      {...{ labels, resultType, summaryForQuestion, ratingCount }}
      listOptions={enableSurveyAnswerRemove ? listOptions : { ...listOptions, hideRemoveOption: true }}
      questionName={name}
    />
  );
}

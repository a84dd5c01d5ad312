import {
  addAnswerToSummary,
  removeAnswerFromSummary,
} from "korvessa-collections/collections/surveys/helpers";
import type Survey from "korvessa-collections/models/survey";
import type SurveyAnswer from "korvessa-collections/models/survey-answer";
import SurveyInstance from "korvessa-collections/models/survey-instance";
import type { AnswerValues } from "korvessa-ui/components/surveys/survey-instance/answering-form";
import { omit } from "korvessa-vendor/lodash";

/** An answer on its way to the server. */
export type SentVote = Readonly<{
  values: AnswerValues;
  /** What they had answered before, and whether this takes its place. */
  before: SurveyAnswer | undefined;
  isReplacing: boolean;
}>;

/** Whether the server's answer has not come yet: it brings the stored vote together with the new results. */
export const isOnItsWay = ({ before }: SentVote, present: SurveyAnswer | undefined): boolean =>
  before?._id === present?._id && Number(before?.updatedAt) === Number(present?.updatedAt);

/** The results as they will be: nobody waits to see their own vote. */
export function withSentVote(
  instance: SurveyInstance,
  survey: Survey,
  { values: { answersByAttributeKey }, before, isReplacing }: SentVote,
  personId: string,
): SurveyInstance {
  const questions = survey.getAttributes();
  const { summary = {} } = instance;
  const isReplaced = before && (isReplacing || !survey.canVoteAgain());
  const others = isReplaced ? removeAnswerFromSummary(summary, questions, before) : summary;
  const next = addAnswerToSummary(others, questions, { personId, answersByAttributeKey });
  return new SurveyInstance({ ...omit(instance, ["summary"]), summary: next });
}

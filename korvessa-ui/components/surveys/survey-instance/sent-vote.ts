import {
  addAnswerToSummary,
  removeAnswerFromSummary,
} from "korvessa-collections/collections/surveys/helpers";
import type Survey from "korvessa-collections/models/survey";
import type SurveyAnswer from "korvessa-collections/models/survey-answer";
import SurveyInstance from "korvessa-collections/models/survey-instance";
import { isFields, parse } from "korvessa-platform/ejson";
import type { AnswerValues } from "korvessa-ui/components/surveys/survey-instance/answering-form";
import { memberOf } from "korvessa-utilities/common/operation";
import { onLaterAnswer } from "korvessa-utilities/lib/ddp/offline-calls";
import { isOnline } from "korvessa-utilities/lib/offline/offline";
import { omit } from "korvessa-vendor/lodash";

export const ANSWERING_METHOD = "surveys/surveysInstances#answer";

/** An answer on its way to the server. */
export type SentVote = Readonly<{
  values: AnswerValues;
  /** What they had answered before, and whether this takes its place. */
  before: SurveyAnswer | undefined;
  isReplacing: boolean;
}>;

/** Whether the server's answer has not come yet: it brings the stored vote together with the new results. */
export const isOnItsWay = ({ before }: SentVote, present: SurveyAnswer | undefined): boolean =>
  before?._id === present?._id && before?.updatedAt?.getTime() === present?.updatedAt?.getTime();

/**
 * What they have answered without a connection before the page was loaded: it still waits on the device. `onRefused`
 * hears that the server does not take it.
 */
export async function findWaitingVote(
  surveyInstanceId: string,
  onRefused: () => void,
): Promise<Omit<SentVote, "before"> | undefined> {
  if (!globalThis.methodsStore || isOnline({ callerName: "findWaitingVote" })) return undefined;
  const { queuedCalls } = await import("korvessa-utilities/lib/offline/database/queued-calls");
  const sent = (await queuedCalls())
    .filter(({ methodName }) => methodName === ANSWERING_METHOD)
    .map(({ key, terms }) => ({ key, terms: parse(terms) }))
    .findLast(({ terms }) => memberOf(terms, "surveyInstanceId") === surveyInstanceId);
  const answersByAttributeKey = memberOf(sent?.terms, "answersByAttributeKey");
  if (!sent || !isFields(answersByAttributeKey)) return undefined;
  onLaterAnswer(sent.key, (error) => error !== undefined && onRefused());
  const isReplacing = memberOf(sent.terms, "shouldReplaceLastVote") === true;
  return { values: { answersByAttributeKey }, isReplacing };
}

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

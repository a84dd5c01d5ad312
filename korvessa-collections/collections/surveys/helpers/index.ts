/*
 * Turns answers into results per question by running a folder, chosen by the question's type, over
 * each answer in turn. Adding, removing and rebuilding share one loop and differ in the folder
 * they look up and the summary they start from. A rebuild takes two passes: the first adds all
 * answers, the second unites votes, which needs the text entries of the first to be there.
 * Summaries are not changed in place; each step hands a new or unchanged one to the next.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { addChoiceAnswerToSummary } from "korvessa-collections/collections/surveys/helpers/choices";
import { type Folder, ownValue, type Summary } from "korvessa-collections/collections/surveys/helpers/fold";
import { addRatingAnswerToSummary } from "korvessa-collections/collections/surveys/helpers/ratings";
import {
  addTextAnswerToSummary,
  mergeVotesIntoSummary,
} from "korvessa-collections/collections/surveys/helpers/texts";
import {
  ATTRIBUTE_TYPE_LABELS,
  ATTRIBUTE_TYPE_RATING,
  ATTRIBUTE_TYPE_RICH_TEXT,
  ATTRIBUTE_TYPE_STRING,
} from "korvessa-utilities/constants/attribute-types";
import { SURVEY_ENTITY_COLLECTIONS } from "korvessa-utilities/constants/surveys";
import { valuesOf } from "korvessa-utilities/constants/table";

export { addChoiceAnswerToSummary, addRatingAnswerToSummary, addTextAnswerToSummary, mergeVotesIntoSummary };
export type { Summary };

/** A question, as far as its results depend on it. */
export type Question = Readonly<{
  name?: string | undefined;
  type?: string | undefined;
  resultType?: string | undefined;
}>;

export type Answer = Readonly<{ personId: string; answersByAttributeKey: Readonly<Fields> }>;

const FOLDERS = new Map<string | undefined, Folder>([
  [ATTRIBUTE_TYPE_LABELS, addChoiceAnswerToSummary],
  [ATTRIBUTE_TYPE_RATING, addRatingAnswerToSummary],
  [ATTRIBUTE_TYPE_STRING, addTextAnswerToSummary],
  [ATTRIBUTE_TYPE_RICH_TEXT, addTextAnswerToSummary],
]);

/** How answers to questions of a type come into the results. Other types have none. */
export const getAddAnswerToSummary = (type: string | undefined): Folder | undefined => FOLDERS.get(type);

/** Only what somebody has written themselves can find agreement. */
export const getAddVoteToSummary = (type: string | undefined): Folder | undefined =>
  FOLDERS.get(type) === addTextAnswerToSummary ? mergeVotesIntoSummary : undefined;

/**
 * Taking out runs the same folder as adding. shouldRemove is set after the given options are
 * spread, so resultType is kept and a word cloud is still taken out as a word cloud.
 */
const getRemoveAnswerFromSummary = (type: string | undefined): Folder | undefined => {
  const fold = FOLDERS.get(type);
  return fold && ((given) => fold({ ...given, options: { ...given.options, shouldRemove: true } }));
};

/** Brings every answer to every question into the results. */
export function applyAnswersToSummary(
  questions: readonly Question[],
  answers: readonly Answer[],
  getFolder: (type: string | undefined) => Folder | undefined,
  startingSummary: Summary = {},
  merge = (summary: Summary, changed: Summary): Summary => ({ ...summary, ...changed }),
): Summary {
  let summary = startingSummary;
  for (const { name: questionName, type, resultType } of questions) {
    const fold = getFolder(type);
    // Types without a folder leave the summary as it is, so the pass for votes passes over choices
    // and ratings.
    if (!fold || questionName === undefined) continue;
    const options = resultType === undefined ? {} : { resultType };
    for (const { personId, answersByAttributeKey } of answers) {
      // An own-property lookup, so a question called "constructor" that was not answered gives
      // undefined and not the inherited function.
      const answer = ownValue(answersByAttributeKey, questionName);
      // Only null and undefined mean no answer; a rating of 0 goes on to the folder. Each fold
      // gets the summary that the one before it left.
      if (answer != null)
        summary = merge(summary, fold({ summary, questionName, answer, personId, options }));
    }
  }
  return summary;
}

export const addAnswerToSummary = (
  summary: Summary,
  questions: readonly Question[],
  answer: Answer,
): Summary => applyAnswersToSummary(questions, [answer], getAddAnswerToSummary, summary);

export const removeAnswerFromSummary = (
  summary: Summary,
  questions: readonly Question[],
  answer: Answer,
): Summary => applyAnswersToSummary(questions, [answer], getRemoveAnswerFromSummary, summary);

/** The results of all answers. A text that somebody gave twice keeps the votes of both times. */
export const resetAnswersSummary = (questions: readonly Question[], answers: readonly Answer[]): Summary =>
  applyAnswersToSummary(
    questions,
    answers,
    getAddVoteToSummary,
    applyAnswersToSummary(questions, answers, getAddAnswerToSummary),
  );

/** Where surveys can be asked. */
export const getSurveyEntityCollection = (name: string | null | undefined) => {
  // A name outside the known values gives undefined and never reaches the registry.
  const known = valuesOf(SURVEY_ENTITY_COLLECTIONS).find((each) => each === name);
  return known && getCollection(known);
};

/*
 * Adds a rating answer to the count per rating, the total and the average, or takes it out again.
 */
import { isFields } from "korvessa-platform/ejson";
import {
  asList,
  counted,
  type Fold,
  ownValue,
  questionIn,
  stepOf,
  type Summary,
} from "korvessa-collections/collections/surveys/helpers/fold";

/** How often each rating was given, and their average. */
export function addRatingAnswerToSummary({ summary, questionName, answer, options }: Fold): Summary {
  const step = stepOf(options);
  const question = questionIn(summary, questionName);
  let { total, rateCount } = question;
  // "good" becomes NaN and is dropped, but its answer still counts below: 4, "5", 4 and "good"
  // give 13 / 4 = 3.25.
  for (const rating of asList(answer).map(Number).filter(Number.isFinite)) {
    const key = String(rating);
    rateCount = { ...(isFields(rateCount) && rateCount), [key]: counted(ownValue(rateCount, key), step) };
    total = counted(total, rating * step);
  }
  const answersCount = counted(question["answersCount"], step);
  // Without answers the average is 0, not a division by 0.
  const average = answersCount && counted(total, 0) / answersCount;
  const results = { rateCount: rateCount ?? {}, total: counted(total, 0), answersCount, average };
  return { ...summary, [questionName]: { ...question, ...results } };
}

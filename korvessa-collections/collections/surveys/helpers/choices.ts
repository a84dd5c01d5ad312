/*
 * Folds one answer to a choice question into that question's part of the summary, and returns a
 * new summary instead of changing the given one.
 */
import {
  asList,
  counted,
  type Fold,
  ownValue,
  questionIn,
  stepOf,
  type Summary,
} from "korvessa-collections/collections/surveys/helpers/fold";

/** How often each choice was taken, and its share of all that were. */
export function addChoiceAnswerToSummary({ summary, questionName, answer, options }: Fold): Summary {
  const step = stepOf(options);
  const { answersCount: before, ...choices } = questionIn(summary, questionName);
  const counts = new Map(Object.entries(choices).map(([id, choice]) => [id, ownValue(choice, "count")]));
  let answersCount = counted(before, 0);
  for (const id of asList(answer).map(String)) {
    answersCount = counted(answersCount, step);
    counts.set(id, counted(counts.get(id), step));
  }
  // Each share depends on the new total, so choices not in this answer are reckoned again too.
  // Counts of 2 and 1 give 67 and 33; a total of 0 gives 0.
  const shares = Array.from(counts, ([id, value]) => {
    const count = counted(value, 0);
    return [id, { count, percentage: answersCount && Math.round((100 * count) / answersCount) }] as const;
  });
  return { ...summary, [questionName]: { ...Object.fromEntries(shares), answersCount } };
}

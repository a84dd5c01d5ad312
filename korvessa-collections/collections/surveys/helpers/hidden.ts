import { isFields } from "korvessa-platform/ejson";
import {
  asList,
  ownValue,
  questionIn,
  type Summary,
} from "korvessa-collections/collections/surveys/helpers/fold";
import { entriesOf, inOrder } from "korvessa-collections/collections/surveys/helpers/texts";

type Results = Readonly<{ summary: Summary; hiddenAnswers: Summary }>;

/** Results as they are stored: everybody may read the summary, so what was hidden stands beside it. */
export function withHiddenApart(whole: Summary): Results {
  const summary = { ...whole };
  const hiddenAnswers: Record<string, unknown> = {};
  for (const name of Object.keys(whole)) {
    const question = questionIn(whole, name);
    const entries = entriesOf(question);
    const hidden = entries.filter(({ isHidden }) => isHidden);
    if (hidden.length === 0) continue;
    hiddenAnswers[name] = hidden;
    summary[name] = { ...question, answers: entries.filter(({ isHidden }) => !isHidden) };
  }
  return { summary, hiddenAnswers };
}

/** The results with what was hidden, as far as the reader has it. */
export function wholeSummary({ summary = {}, hiddenAnswers = {} }: Partial<Results>): Summary {
  const whole = { ...summary };
  for (const [name, hidden] of Object.entries(isFields(hiddenAnswers) ? hiddenAnswers : {})) {
    const question = questionIn(summary, name);
    const answers = [...asList(ownValue(question, "answers")), ...asList(hidden)];
    whole[name] = { ...question, answers: inOrder(entriesOf({ answers })) };
  }
  return whole;
}

/*
 * Folds written answers into a question's results, either as a list of entries with their votes or
 * as a count per word. One entry point picks the form by the result type, and the same code adds
 * or takes out, depending on the step. Entries are identified by text and author together, and
 * lists are put in order again after each change. Uniting votes is separate, because adding
 * replaces an entry along with its votes.
 */
import { isFields } from "korvessa-platform/ejson";
import {
  asList,
  counted,
  type Fold,
  ownValue,
  type QuestionSummary,
  questionIn,
  stepOf,
  type Summary,
} from "korvessa-collections/collections/surveys/helpers/fold";
import { SURVEY_RESULT_TYPES } from "korvessa-utilities/constants/surveys";
import { sortBy, union, uniq } from "korvessa-vendor/lodash";

/** What somebody has written, and who agrees. */
export type TextEntry = Readonly<{
  text: string;
  personId: string | undefined;
  peopleIdsUpVoted: readonly string[];
  upVotesCount: number;
  isHidden: boolean | undefined;
}>;

/**
 * Checks just the text and the list of votes; stored values without these are dropped when entries
 * are read.
 */
const isEntry = (value: unknown): value is TextEntry =>
  isFields(value) && typeof value["text"] === "string" && Array.isArray(value["peopleIdsUpVoted"]);

export const entriesOf = (question: QuestionSummary): TextEntry[] =>
  asList(question["answers"]).filter(isEntry);

/** What most agree with comes first, then what was written first. */
export const inOrder = (entries: readonly TextEntry[]): TextEntry[] =>
  sortBy(entries, ({ upVotesCount }) => -upVotesCount);

const isText = (value: unknown): value is string => typeof value === "string";

export const textsIn = (answer: unknown): string[] => asList(ownValue(answer, "text")).filter(isText);

const votesIn = (answer: unknown): string[] => asList(ownValue(answer, "peopleIdsUpVoted")).filter(isText);

/**
 * Keeps undefined apart from false, so an answer that was never hidden or shown again has no
 * setting.
 */
const isHiddenIn = (answer: unknown): boolean | undefined =>
  ownValue(answer, "isHidden") === undefined ? undefined : Boolean(ownValue(answer, "isHidden"));

/** Words of all scripts, in lower case; "don't" and "e-mail" are one each. */
const wordsIn = (text: string): string[] =>
  text.toLowerCase().match(/[\p{L}\p{M}\p{N}]+(?:['’-][\p{L}\p{M}\p{N}]+)*/gu) ?? [];

function withTexts(question: QuestionSummary, { answer, personId, options }: Fold): QuestionSummary {
  let entries = entriesOf(question);
  const peopleIdsUpVoted = votesIn(answer);
  for (const text of textsIn(answer)) {
    // The old entry goes in both directions. Adding then appends the new one, so the same text by
    // the same person stands once, with the newer votes; taking out just leaves it away.
    entries = entries.filter((entry) => entry.text !== text || entry.personId !== personId);
    const upVotesCount = peopleIdsUpVoted.length;
    const entry = { text, personId, peopleIdsUpVoted, upVotesCount, isHidden: isHiddenIn(answer) };
    if (stepOf(options) > 0) entries = [...entries, entry];
  }
  return { answers: inOrder(entries) };
}

function withWords(question: QuestionSummary, { answer, options }: Fold): QuestionSummary {
  const stored = question["wordCount"];
  // In a Map the word "constructor" has no count until it is set; on a plain object it would find
  // an inherited function.
  const counts = new Map(isFields(stored) ? Object.entries(stored) : []);
  // A hidden answer brings in no words, and takes none out. It must therefore be taken out with
  // the same isHidden it was added with, or its words stay counted.
  for (const text of isHiddenIn(answer) ? [] : textsIn(answer))
    for (const word of uniq(wordsIn(text))) {
      // "Fun, fun!" adds 1 to "fun", not 2. A word whose count comes to 0 is deleted and does not
      // stay with a 0.
      const count = counted(counts.get(word), stepOf(options));
      if (count > 0) counts.set(word, count);
      else counts.delete(word);
    }
  return { wordCount: Object.fromEntries(counts) };
}

/** The texts themselves, or how many answers use each word. */
export function addTextAnswerToSummary(fold: Fold): Summary {
  const { summary, questionName, options } = fold;
  const question = questionIn(summary, questionName);
  const isCloud = options?.resultType === SURVEY_RESULT_TYPES.WORDCLOUD;
  const answersCount = counted(question["answersCount"], stepOf(options));
  const results = (isCloud ? withWords : withTexts)(question, fold);
  // The old question results are not spread here, so a list drops an earlier wordCount and a cloud
  // drops earlier answers.
  return { ...summary, [questionName]: { ...results, answersCount } };
}

/** Adds who agrees with a text that is there already. */
export function mergeVotesIntoSummary({ summary, questionName, personId, answer }: Fold): Summary {
  const question = questionIn(summary, questionName);
  const texts = textsIn(answer);
  const isMeant = (entry: TextEntry): boolean => entry.personId === personId && texts.includes(entry.text);
  const entries = entriesOf(question);
  // Also the way out for word clouds, which have no entries.
  if (!entries.some(isMeant)) return summary;
  const merged = entries.map((entry) => {
    if (!isMeant(entry)) return entry;
    // A union counts a person once, so merging the same answer again changes no votes. The count
    // is taken from the united list to stay in step with it.
    const peopleIdsUpVoted = union(entry.peopleIdsUpVoted, votesIn(answer));
    return {
      ...entry,
      peopleIdsUpVoted,
      upVotesCount: peopleIdsUpVoted.length,
      isHidden: isHiddenIn(answer),
    };
  });
  return { ...summary, [questionName]: { ...question, answers: inOrder(merged) } };
}

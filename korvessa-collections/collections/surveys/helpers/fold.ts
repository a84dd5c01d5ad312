import { type Fields, isFields } from "korvessa-platform/ejson";

/** The results of a question. What is in them depends on its kind. */
export type QuestionSummary = Readonly<Fields>;

/** The results of a survey, by the names of its questions. */
export type Summary = Readonly<Fields>;

export type FoldOptions = Readonly<{ shouldAdd?: boolean; shouldRemove?: boolean; resultType?: string }>;

/** One answer to one question, on its way into the results or out of them. */
export type Fold = Readonly<{
  summary: Summary;
  questionName: string;
  answer: unknown;
  personId?: string | undefined;
  options?: FoldOptions | undefined;
}>;

export type Folder = (fold: Fold) => Summary;

/** What an object has itself: a word or a question may well be called "constructor". */
export const ownValue = (holder: unknown, name: string): unknown =>
  isFields(holder) && Object.hasOwn(holder, name) ? holder[name] : undefined;

export function questionIn(summary: Summary, name: string): QuestionSummary {
  const question = ownValue(summary, name);
  return isFields(question) ? question : {};
}

/** The answer counts one more or one less. */
export const stepOf = ({ shouldAdd, shouldRemove }: FoldOptions = {}): 1 | -1 =>
  shouldRemove && !shouldAdd ? -1 : 1;

/** Counts never fall below nothing, whatever is taken out. */
export const counted = (count: unknown, step: number): number =>
  Math.max((typeof count === "number" ? count : 0) + step, 0);

export const asList = (value: unknown): readonly unknown[] =>
  Array.isArray(value) ? value : value == null ? [] : [value];

/*
 * Builds filler text in layers: words make sentences, sentences make paragraphs, and each layer
 * calls the one below. Lengths of sentences and numbers of sentences and paragraphs are drawn
 * afresh for each call unless given, since default parameters are evaluated when the function is
 * called. The functions are listed under tags for the faker.
 */
import type { TaggedValue } from "korvessa-utilities/lib/tagged-values";
import { random, sample, times, upperFirst } from "korvessa-vendor/lodash";

/**
 * Split at single spaces, so a double space would add an empty word. The sentence test allows only
 * lower-case letters after the first.
 */
const WORDS =
  "ab accusamus ad alias aliquam amet animi aperiam architecto at aut autem beatae blanditiis commodi consequatur corporis culpa cumque cupiditate debitis delectus deleniti dicta dignissimos dolor dolorem dolores ducimus ea eaque earum eius eligendi enim error esse est et eum eveniet ex excepturi exercitationem expedita facere facilis fuga fugiat harum hic illo illum impedit in inventore ipsa ipsam ipsum iste itaque iure iusto labore laboriosam laborum laudantium libero magnam magni maiores maxime minima minus modi molestiae mollitia nam natus nemo nihil nobis non nulla numquam odio odit officia officiis omnis optio pariatur perferendis placeat porro possimus praesentium provident quae quaerat quam quas quasi quia quibusdam quidem quis quisquam quod ratione recusandae rem repellat rerum saepe sapiente sed sequi similique sint sit soluta sunt suscipit tempora tempore temporibus tenetur totam ullam unde ut vel velit veniam veritatis vero vitae voluptas voluptate voluptatem".split(
    " ",
  );

export const loremWord = (): string => sample(WORDS) ?? "";

export const loremWords = ({ count = 3 }: Readonly<{ count?: number }> = {}): string =>
  times(count, loremWord).join(" ");

type Sentence = Readonly<{
  wordCount?: number;
  subordinate?: boolean;
  subordinateCount?: number;
  subordinateWordCount?: number;
}>;

export function loremSentence({
  wordCount = random(3, 10),
  subordinate = random(0, 1) === 1,
  subordinateCount = random(1, 3),
  subordinateWordCount = random(3, 10),
}: Sentence = {}): string {
  // `subordinateWordCount` is settled once per sentence, so all its clauses have the same number
  // of words.
  const clauses = times(subordinate ? subordinateCount : 0, () =>
    loremWords({ count: subordinateWordCount }),
  );
  // With `wordCount` 3 and two clauses of 2 words this may give "Dolor sit et, ea quia, non ut."
  // Only the beginning of the sentence gets a capital.
  return `${[upperFirst(loremWords({ count: wordCount })), ...clauses].join(", ")}.`;
}

/**
 * The separator stands only between sentences, so a single sentence has none, and a count of 0
 * gives an empty text.
 */
export const loremSentences = ({
  sentenceCount = random(2, 6),
  separator = " ",
}: Readonly<{ sentenceCount?: number; separator?: string }> = {}): string =>
  times(sentenceCount, () => loremSentence()).join(separator);

export const loremParagraph = ({
  sentenceCount = random(3, 6),
}: Readonly<{ sentenceCount?: number }> = {}): string => loremSentences({ sentenceCount });

/**
 * Each paragraph draws its own number of sentences, from 3 to 6.
 */
export const loremParagraphs = ({
  paragraphCount = random(3, 4),
  separator = "\n \r",
}: Readonly<{ paragraphCount?: number; separator?: string }> = {}): string =>
  times(paragraphCount, () => loremParagraph()).join(separator);

type Tag = "lorem" | "word" | "words" | "sentence" | "sentences" | "paragraph" | "paragraphs";

/** Texts that say nothing. */
const lorem: readonly TaggedValue<Tag, string>[] = [
  { tags: ["lorem", "word"], value: loremWord },
  { tags: ["lorem", "words"], value: loremWords },
  { tags: ["lorem", "sentence"], value: loremSentence },
  { tags: ["lorem", "sentences"], value: loremSentences },
  { tags: ["lorem", "paragraph"], value: loremParagraph },
  { tags: ["lorem", "paragraphs"], value: loremParagraphs },
];

export default lorem;

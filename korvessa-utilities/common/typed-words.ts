import { uniq } from "korvessa-vendor/lodash";

/** Whoever types more has copied a text, which is looked for as it is. */
const MOST_WORDS = 10;

/** Hyphens and commas part words as blanks do. A number stays with the word before it: "Hall 7" is not any hall of 1957. */
const BETWEEN = /[\s,-]+(?![\s,-]|\d+\b)/;

/** The words by which somebody looks for a record: all of them occur in it, in whatever order. */
export function typedWords(text: string): readonly string[] {
  const words = uniq(text.split(BETWEEN).filter(Boolean));
  return words.length > 0 && words.length <= MOST_WORDS ? words : [text.trim()];
}

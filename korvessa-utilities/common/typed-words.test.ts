/*
 * Checks how a typed text is parted into the words to look for, and when it stays whole.
 */
import { typedWords } from "korvessa-utilities/common/typed-words";
import { times } from "korvessa-vendor/lodash";
import { expect, test } from "vitest";

/**
 * Thirty words are more than the limit of ten, so the text is kept as one.
 */
const LONG = times(30, (number) => `word${number}`).join(" ");

// "7" stays with "Hall", but "3M" stands alone because a letter follows its digit. "-" leaves no
// words, so the text itself returns.
test.each([
  ["  Solberg,  Ingrid ", ["Solberg", "Ingrid"]],
  ["Jean-Luc", ["Jean", "Luc"]],
  ["Hall 7", ["Hall 7"]],
  ["Mateo 3M", ["Mateo", "3M"]],
  ["tide talk 1", ["tide", "talk 1"]],
  ["-", ["-"]],
  [LONG, [LONG]],
])("in %j one looks for %j", (text, words) => {
  expect(typedWords(text)).toEqual(words);
});

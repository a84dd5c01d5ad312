import { foldedText } from "korvessa-platform/documents/folded-text";
import { visitAt } from "korvessa-platform/store/keys";

/** Counted up with each change of `foldedText`: an index that holds texts in another form is made anew. */
export const TEXT_FORM = 3;

/** All groups of three letters in a row. */
export const trigramsOf = (text: string): string[] =>
  Array.from({ length: Math.max(text.length - 2, 0) }, (_, start) => text.slice(start, start + 3));

/**
 * Fewer of these groups, in which each pair of neighbours still stands together: they leave hardly more documents than
 * all do, and the database has half as many lists to go through.
 */
export const tellingTrigramsOf = (text: string): string[] =>
  trigramsOf(text).filter((_, place, { length }) => place % 2 === 0 || place === length - 1);

/**
 * The texts at some paths of a document's JSON, as an index of texts takes them. They are folded, so that each pattern
 * that ignores case also finds at least what it should.
 */
export function textsAt(json: unknown, paths: readonly (readonly string[])[]): string {
  const texts: string[] = [];
  for (const path of json === undefined ? [] : paths)
    visitAt(json, path, (value) => {
      if (typeof value === "string") texts.push(foldedText(value));
    });
  // The index would end at the first character of this kind.
  return texts.join("\n").replaceAll("\0", " ");
}

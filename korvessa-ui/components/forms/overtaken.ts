import { stripHtml } from "korvessa-utilities/common/html-text";

/** The address of a picture is no text that somebody has typed. */
const isAddress = (text: string): boolean => /^(?:https?:\/)?\/\S*$/.test(text);

/**
 * What a form says at a text that a colleague has saved in another version while somebody was writing there. It shows all
 * of theirs: who saves again does so knowing what goes.
 */
export function sayOvertaken(theirs: unknown): string | undefined {
  if (typeof theirs !== "string" || !theirs || isAddress(theirs)) return undefined;
  const text = stripHtml(theirs);
  // Pictures alone have no words.
  const what = text ? `saved this here: “${text}”` : "changed this.";
  return `Somebody else has just ${what} Save again to put your text in its place.`;
}

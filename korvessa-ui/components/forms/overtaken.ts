import { stripHtml } from "korvessa-utilities/common/html-text";

/** So much of a text is enough to know it again. */
const SHOWN = 300;

/** The address of a picture is no text that somebody has typed. */
const isAddress = (text: string): boolean => /^(?:https?:\/)?\/\S*$/.test(text);

/** What a form says at a text that a colleague has saved in another version while somebody was writing there. */
export function sayOvertaken(theirs: unknown): string | undefined {
  if (typeof theirs !== "string" || isAddress(theirs)) return undefined;
  const text = stripHtml(theirs);
  if (!text) return undefined;
  const shown = text.length > SHOWN ? `${text.slice(0, SHOWN).trimEnd()}…` : text;
  return `Somebody else has just saved this here: “${shown}” Save again to put your text in its place.`;
}

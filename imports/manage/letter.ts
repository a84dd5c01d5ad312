import { readFileSync } from "node:fs";
import { decodeText } from "korvessa-importer/server/adapters/csv/decode-text";

/** The text of a mail to members, and the line above it. */
export type Letter = Readonly<{ subject: string; text: string }>;

/** What an invitation knows to put in the place of a name. */
const FILLED = ["community_name", "app_auth_url", "admin_auth_url", "message_url"];

const written = (name: string): string => `{{ ${name} }}`;

/** The signs of files that only programs read, and the beginnings of those that hold more than the text. */
const NO_TEXT = /[\0-\x08\x0e-\x1f\ufffd]|^\s*(?:\{\\rtf|<!doctype|<html)/i;

/** Files come from any program and system, as those of imports do. */
function readText(file: string): string {
  const text = decodeText(readFileSync(file)).replace(/\r\n?/g, "\n");
  if (NO_TEXT.test(text)) throw new Error(`"${file}" is no plain text: save it as one, without any format.`);
  if (!text.trim()) throw new Error(`"${file}" is empty.`);
  return text;
}

/** Fails where readers would see a gap, or the name of something, in the place of what was meant. */
function requireFilled(text: string): void {
  for (const [, name = ""] of text.matchAll(/\{\{(.*?)\}\}/gs))
    if (!FILLED.includes(name.trim()))
      throw new Error(
        `An invitation cannot fill ${written(name.trim())}, only ${FILLED.map(written).join(", ")}.`,
      );
}

export function readLetter(subject: string, file: string | undefined, usual: string): Letter {
  const text = file === undefined ? usual : readText(file);
  for (const part of [subject, text]) requireFilled(part);
  return { subject, text };
}

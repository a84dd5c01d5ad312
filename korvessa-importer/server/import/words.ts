import { addressWord, type LastImport } from "korvessa-collections/collections/data-import/last-imports";
import type { ImportContext, Kind } from "korvessa-importer/server/import/context";
import { digest } from "korvessa-importer/server/import/digest";
import { nameIn } from "korvessa-importer/server/import/references";
import type { Row } from "korvessa-importer/server/import/row";
import { foldedText } from "korvessa-platform/documents/folded-text";
import { textOf } from "korvessa-utilities/common/operation";
import { difference, isEqual, sortBy, uniq } from "korvessa-vendor/lodash";

/** Vowel signs belong to a word: without them Hindi names would share single letters. */
const WORDS = /[\p{L}\p{M}\p{N}]+/gu;

const wordsOf = (...texts: readonly (string | undefined)[]): readonly string[] =>
  uniq(texts.flatMap((text) => foldedText(text ?? "").match(WORDS) ?? []));

/** These stand in the names of many: "de", "van", "O". In Chinese one sign is a whole name. */
const NO_NAME = /^([A-Z]|DE[NR]?|VAN|VON)$/;

const NAMES = ["name", "firstName", "lastName"];

type Named = Readonly<{ names: readonly (string | undefined)[] }>;

export const namesIn = (row: Row): Named => ({ names: NAMES.map((field) => nameIn(row, field)) });
export const namesHere = (record: object): Named => ({ names: NAMES.map((field) => textOf(record, field)) });

/** All words of a name, in whatever order and letters they are written. */
const wholeOf = ({ names }: Named): string => sortBy(wordsOf(...names)).join(" ");

/** Whether the whole name is the same; nothing where one of both has none. */
export function hasSameName(one: Named, other: Named): boolean | undefined {
  const [name, present] = [wholeOf(one), wholeOf(other)];
  return name && present ? name === present : undefined;
}

/** Whether a whole first name or a whole surname of one is a name of the other. */
export function hasNameInCommon(one: Named, other: Named): boolean {
  const isIn = (part: string | undefined, { names }: Named): boolean => {
    const words = wordsOf(part).filter((word) => !NO_NAME.test(word));
    return words.length > 0 && difference(words, wordsOf(...names)).length === 0;
  };
  return one.names.some((part) => isIn(part, other)) || other.names.some((part) => isIn(part, one));
}

export const addressIn = (row: Row): string | undefined => nameIn(row, "email")?.toLowerCase();

/** What a row is known by where it has no id; nothing when it does not name it. People can share an address. */
export function ownNameOf(row: Row, { kind, sheet }: Pick<ImportContext, "kind" | "sheet">): string {
  if (kind === "people") {
    const email = addressIn(row);
    return email && sheet.isShared(email) ? [email, wholeOf(namesIn(row))].join("|") : (email ?? "");
  }
  const name = nameIn(row, "name");
  const { startsAt } = row.fields;
  return name ? [name, startsAt instanceof Date ? startsAt.toISOString() : ""].join("|") : "";
}

type Words = LastImport["words"];

const isAddress = (word: string): boolean => word.startsWith(addressWord("").slice(0, 1));

/** How a note calls somebody or something. */
export const readWords = (words: Words = []): Readonly<Partial<Record<"address" | "name", string>>> => {
  const [address, name] = [words.find(isAddress), words.find((word) => !isAddress(word))];
  return { ...(address && { address }), ...(name && { name }) };
};

/** How a name stands among the words of a note. */
export const nameWord = (named: Named): string => digest(wholeOf(named));

/** What a row calls somebody or something, besides their id: their address and their name. */
export function wordsIn(row: Row, kind: Kind): readonly string[] {
  const email = kind === "people" ? addressIn(row) : undefined;
  const named = namesIn(row);
  return [...(email ? [addressWord(email)] : []), ...(wholeOf(named) ? [nameWord(named)] : [])];
}

/** The words of a note after a row: what it does not say stays known. */
export const wordsAfter = (row: Row, kind: Kind, before: Words): readonly string[] =>
  Object.values({ ...readWords(before), ...readWords(wordsIn(row, kind)) });

/** Whether a row calls somebody as its list has before. What it leaves out is no other name, but a first address is new. */
export function callsAsBefore(words: Words, before: Words): boolean {
  const [now, last] = [readWords(words), readWords(before)];
  if (!last.name) return !last.address || !now.address || now.address === last.address;
  return (!now.address || now.address === last.address) && (!now.name || now.name === last.name);
}

/** Whether a row names somebody else altogether: systems forget the names of those who have cancelled. */
export function isAnother(words: Words, before: Words): boolean {
  const [now, last] = [readWords(words), readWords(before)];
  const differs = (word: "address" | "name"): boolean =>
    now[word] !== undefined && last[word] !== undefined && now[word] !== last[word];
  return differs("address") && differs("name");
}

/** Whether they name somebody else, by the name or else by the address. */
export function isOther(words: Words, before: Words): boolean {
  const [now, last] = [readWords(words), readWords(before)];
  return now.name && last.name ? now.name !== last.name : !isEqual(now.address, last.address);
}

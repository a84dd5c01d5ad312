import {
  addressWord,
  isAddressWord,
  type LastImport,
} from "korvessa-collections/collections/data-import/last-imports";
import type { ImportContext, Kind } from "korvessa-importer/server/import/context";
import { digest } from "korvessa-importer/server/import/digest";
import { nameIn } from "korvessa-importer/server/import/references";
import type { Row } from "korvessa-importer/server/import/row";
import { APOSTROPHES, foldedText } from "korvessa-platform/documents/folded-text";
import { textOf } from "korvessa-utilities/common/operation";
import { difference, sortBy, uniq } from "korvessa-vendor/lodash";

/** Vowel signs belong to a word: without them Hindi names would share single letters. */
const WORDS = /[\p{L}\p{M}\p{N}]+/gu;

/** "O’Neill" has two words: so the notes of earlier imports have it. */
const wordsOf = (...texts: readonly (string | undefined)[]): readonly string[] =>
  uniq(
    texts.flatMap(
      (text) => foldedText((text ?? "").normalize("NFKD").replace(APOSTROPHES, " ")).match(WORDS) ?? [],
    ),
  );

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

/** Stands before the start of a session among the words of a note. */
const START = "^";

type Part = "address" | "name" | "start";

/** How a note calls somebody or something. */
export function readWords(words: Words = []): Readonly<Partial<Record<Part, string>>> {
  const address = words.find(isAddressWord);
  const start = words.find((word) => word.startsWith(START));
  const name = words.find((word) => word !== address && word !== start);
  return { ...(address && { address }), ...(name && { name }), ...(start && { start }) };
}

/** How a name stands among the words of a note. */
export const nameWord = (named: Named): string => digest(wholeOf(named));

/** What a row calls somebody or something, besides their id: their address and their name. */
export function wordsIn(row: Row, kind: Kind): readonly string[] {
  const email = kind === "people" ? addressIn(row) : undefined;
  const named = namesIn(row);
  const { startsAt } = row.fields;
  return [
    ...(email ? [addressWord(email)] : []),
    ...(wholeOf(named) ? [nameWord(named)] : []),
    ...(startsAt instanceof Date ? [START + digest(startsAt)] : []),
  ];
}

/** The words of a note after a row: what it does not say stays known. */
export const wordsAfter = (row: Row, kind: Kind, before: Words): readonly string[] =>
  Object.values({ ...readWords(before), ...readWords(wordsIn(row, kind)) });

/** Which parts are the same; nothing where one of both has none. */
function compare(words: Words, before: Words): Readonly<Record<Part, boolean | undefined>> {
  const [now, last] = [readWords(words), readWords(before)];
  const isSame = (word: Part): boolean | undefined =>
    now[word] && last[word] ? now[word] === last[word] : undefined;
  return { address: isSame("address"), name: isSame("name"), start: isSame("start") };
}

/** Whether a row calls somebody as its list has before. What it leaves out is no other name, but a first address is new. */
export function callsAsBefore(words: Words, before: Words): boolean {
  const { address, name } = compare(words, before);
  const last = readWords(before);
  const isFirst = Boolean(last.name && !last.address && readWords(words).address);
  return address !== false && name !== false && !isFirst;
}

/** Whether a row names somebody else than its list has before: by the name, or by the address where one of both has no name. */
export function isOther(words: Words, before: Words): boolean {
  const { address, name } = compare(words, before);
  return (name ?? address) === false;
}

/** Whether sessions begin at different times. */
export const hasOtherStart = (words: Words, before: Words): boolean => compare(words, before).start === false;

/** Whether neither the name nor the address is the same: systems forget the names of those who have cancelled. */
export function isOtherAltogether(words: Words, before: Words): boolean {
  const { address, name } = compare(words, before);
  return address === false && name === false;
}

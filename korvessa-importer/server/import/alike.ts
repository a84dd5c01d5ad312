import type { ImportContext } from "korvessa-importer/server/import/context";
import { digestValues, type Memory, recall } from "korvessa-importer/server/import/last-import";
import { hasSameName, isFeed } from "korvessa-importer/server/import/other-ids";
import { nameIn } from "korvessa-importer/server/import/references";
import type { Row } from "korvessa-importer/server/import/row";
import { getCollection } from "korvessa-platform/collection/registry";
import { foldedText } from "korvessa-platform/documents/folded-text";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { getEmailAddress } from "korvessa-utilities/lib/accounts/users";
import { intersection, uniq, xor } from "korvessa-vendor/lodash";

const { PEOPLE, USERS } = COLLECTIONS_NAMES;

/** Vowel signs belong to a word: without them Hindi names would share single letters. */
const wordsOf = (...names: readonly (string | undefined)[]): readonly string[] =>
  uniq(names.flatMap((name) => foldedText(name ?? "").match(/[\p{L}\p{M}\p{N}]+/gu) ?? []));

const NAMES = ["name", "firstName", "lastName"];

const namesSaid = (row: Row): readonly string[] => wordsOf(...NAMES.map((field) => nameIn(row, field)));
export const namesHere = (record: object): readonly string[] =>
  wordsOf(...NAMES.map((field) => textOf(record, field)));

/**
 * Whether a row names a record alike; nothing where one of them has no name. People who are not share no word, but titles
 * share "the", and companies "Ltd".
 */
export function isNamedAlike(row: Row, record: object, { kind }: ImportContext): boolean | undefined {
  const [said, here] = [namesSaid(row), namesHere(record)];
  if (said.length === 0 || here.length === 0) return undefined;
  const usual = kind === "people" ? 0 : Math.min(said.length, here.length) / 2;
  return intersection(said, here).length > usual;
}

/** Whether a row calls somebody by all of their names and no other. */
export const hasSameWords = (row: Row, record: object): boolean =>
  xor(namesSaid(row), namesHere(record)).length === 0;

/** Of so many different letters one may be another. */
const LETTERS = 4;

/** Whether a row spells the same names in another way: Kathrin Mayr is Katrin Mayer. */
export function isRespelt(row: Row, record: object): boolean {
  const [said, here] = [namesSaid(row), namesHere(record)];
  const hasSameInitials = xor(...[said, here].map((words) => words.map(([initial]) => initial))).length === 0;
  const letters = [said, here].map((words) => Array.from(words.join("")));
  return (
    said.length > 1 && hasSameInitials && xor(...letters).length <= uniq(letters.flat()).length / LETTERS
  );
}

const addressIn = (row: Row): string | undefined => nameIn(row, "email")?.toLowerCase();

function addressOf(record: object): string | undefined {
  const person = getCollection(PEOPLE).findOne(textOf(record, "personId") ?? "");
  return person && getEmailAddress(getCollection(USERS).findOne(person.userId ?? ""));
}

export function hasAddress(row: Row, record: object): boolean {
  const email = addressIn(row);
  return email !== undefined && email === addressOf(record);
}

/** Shorter parts of a name are in that of many. */
const PARTS = /[\p{L}\p{M}]{3,}/gu;

/** Whether the address of a row shares a name with what is there, as a corrected one does; nothing where one of both has none. */
export function isAddressAlike(row: Row, record: object): boolean | undefined {
  const [said, here] = [addressIn(row), addressOf(record)];
  if (!said || !here) return undefined;
  const [owner, present] = [said, here].map((email) => foldedText(email.split("@")[0] ?? ""));
  const names = [owner, ...namesSaid(row)].join(" ");
  const others = [present, ...namesHere(record)].join(" ");
  const isPartOf = (text: string, other: string): boolean =>
    (text.match(PARTS) ?? []).some((part) => other.includes(part));
  return owner === present || isPartOf(names, others) || isPartOf(others, names);
}

/** What a record is called, or else the address of its person. */
export const calledHere = (record: object): string | undefined =>
  NAMES.flatMap((field) => textOf(record, field) ?? []).join(" ") || addressOf(record);

/** Who has had the place of somebody whom a row brings: neither their names nor their addresses are alike. */
export function formerOf(row: Row, record: object, context: ImportContext): string | undefined {
  const told = [isNamedAlike(row, record, context), isAddressAlike(row, record)];
  if (told.includes(true) || !told.includes(false)) return undefined;
  return calledHere(record);
}

/**
 * Whether a list has told so of the record before, or a feed of it at all: nobody is there to accept that it has a new name.
 */
export function isToldBefore(row: Row, record: Readonly<{ _id: string }>, context: ImportContext): boolean {
  const own = recall(record, context);
  const isOfFeed = own._id !== undefined && isFeed(context);
  const { email } = digestValues(row);
  const isNamed = namesSaid(row).length > 0;
  const isTold = (known: Pick<Memory, "values">): boolean =>
    (isNamed && hasSameName(row, known, false)) ||
    (email !== undefined && email === known.values["email"]?.[0]);
  return isOfFeed || [own, ...own.others].some(isTold);
}

const titleOf = (words: readonly string[]): string =>
  words.filter((word) => !/^\p{N}+$/u.test(word)).join(" ");

/** What a row and a record are called, without the numbers by which placeholders are told apart: "TBA 2". */
export const titlesOf = (row: Row, record: object): Readonly<Record<"said" | "here", string>> => ({
  said: titleOf(namesSaid(row)),
  here: titleOf(namesHere(record)),
});

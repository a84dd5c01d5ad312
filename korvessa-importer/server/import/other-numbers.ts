import type { ImportContext } from "korvessa-importer/server/import/context";
import { OUTSIDE_ID } from "korvessa-importer/server/import/fields";
import { recall } from "korvessa-importer/server/import/last-import";
import { hasSameName, isFeed } from "korvessa-importer/server/import/other-ids";
import { nameIn } from "korvessa-importer/server/import/references";
import type { Row } from "korvessa-importer/server/import/row";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { othersTurn } from "korvessa-platform/turns";
import { textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { getEmailAddress } from "korvessa-utilities/lib/accounts/users";
import { attempt, intersection, uniq } from "korvessa-vendor/lodash";

const { PEOPLE, USERS } = COLLECTIONS_NAMES;

/** So few may be tickets that have passed to colleagues. */
const FEW = 2;

/** As a list counts: "18" or "P-101". Two lists have no longer id by chance. */
const COUNT = /^\D{0,4}\d{1,5}$/;

/** So many rows are read at a stretch. */
const AT_ONCE = 100;

/** Vowel signs belong to a word: without them Hindi names would share single letters. */
const wordsOf = (...names: readonly (string | undefined)[]): readonly string[] =>
  uniq(names.flatMap((name) => name?.toLowerCase().match(/[\p{L}\p{M}\p{N}]+/gu) ?? []));

/** Whether both say their names, and these are not alike: people share no word, but titles share "the", and companies "Ltd". */
function isNamedOtherwise(row: Row, record: object, { kind }: ImportContext): boolean {
  const fields = ["name", "firstName", "lastName"];
  const said = wordsOf(...fields.map((field) => nameIn(row, field)));
  const here = wordsOf(...fields.map((field) => textOf(record, field)));
  const shared = intersection(said, here).length;
  const usual = kind === "people" ? 0 : Math.min(said.length, here.length) / 2;
  return said.length > 0 && here.length > 0 && shared <= usual;
}

function hasAddress(row: Row, record: object): boolean {
  const email = nameIn(row, "email")?.toLowerCase();
  const person = email ? getCollection(PEOPLE).findOne(textOf(record, "personId") ?? "") : undefined;
  return person !== undefined && getEmailAddress(getCollection(USERS).findOne(person.userId ?? "")) === email;
}

/** Whether a list has named the record so before, or a feed it at all: nobody is there to accept that it has a new name. */
function isToldBefore(row: Row, record: Readonly<{ _id: string }>, context: ImportContext): boolean {
  const own = recall(record, context);
  const isOfFeed = own._id !== undefined && isFeed(context);
  return isOfFeed || [own, ...own.others].some((known) => hasSameName(row, known, false));
}

/**
 * Refuses a list most of whose ids stand for others here. Two lists can each count from 1: the people, sessions or booths of
 * the one would become those of the other.
 */
export async function refuseOtherNumbers(
  records: readonly Fields[],
  read: (record: Fields) => Row,
  column: string,
  context: ImportContext,
): Promise<void> {
  const { collectionName, community, isPrivate, kind } = context;
  const scope = { communityId: community._id, removedAt: null, isPrivate: isPrivate || { $ne: true } };
  const others: string[] = [];
  let known = 0;
  for (const [index, record] of records.entries()) {
    if (index % AT_ONCE === 0) await othersTurn();
    const row = attempt(read, record);
    const id = row instanceof Error ? undefined : row.ids.at(-1);
    if (row instanceof Error || !id || !COUNT.test(id)) continue;
    const present = getCollection(collectionName).findOne({ ...scope, [OUTSIDE_ID[collectionName]]: id });
    if (!present) continue;
    known++;
    if (
      isNamedOtherwise(row, present, context) &&
      !hasAddress(row, present) &&
      !isToldBefore(row, present, context)
    )
      others.push(id);
  }
  if (others.length > FEW && others.length > known / 2)
    throw new ImporterError(
      "Other Numbers",
      `Most of its ids, such as "${others[0]}", are those of other ${kind} here, which would become the ones of this list. If it counts for itself, import it without them: --map "${column}=". If they are right, import it with --accept-losses.`,
    );
}

import {
  addressIn,
  addressOf,
  hasAddress,
  isAddressAlike,
  isNamedAlike,
  isToldBefore,
  titlesOf,
} from "korvessa-importer/server/import/alike";
import type { ImportContext } from "korvessa-importer/server/import/context";
import { OUTSIDE_ID } from "korvessa-importer/server/import/fields";
import { digestValues, type Memory, recall } from "korvessa-importer/server/import/last-import";
import { hasSameName, idsOf } from "korvessa-importer/server/import/other-ids";
import type { Row } from "korvessa-importer/server/import/row";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { othersTurn } from "korvessa-platform/turns";
import { attempt, countBy, intersection, omit, partition, uniq, xor } from "korvessa-vendor/lodash";

/** So few may be tickets that have passed to colleagues. */
const FEW = 2;

/** As a list counts: "18" or "P-101". Two lists have no longer id by chance. */
const COUNT = /^\D{0,4}\d{1,5}$/;

/** So many rows are read at a stretch. */
const AT_ONCE = 100;

type Found = Readonly<{ _id: string }>;

/** What goes by an outside id here. */
function findOwner(id: string | undefined, context: ImportContext): Found | undefined {
  const { collectionName, community, isPrivate } = context;
  const scope = { communityId: community._id, removedAt: null, isPrivate: isPrivate || { $ne: true } };
  return id
    ? getCollection(collectionName).findOne({ ...scope, [OUTSIDE_ID[collectionName]]: id })
    : undefined;
}

/** Whether another id of a row leads to a record as well: then a ticket has passed to a colleague. */
const isMeantTwice = ({ ids }: Row, { others, ...own }: Memory): boolean =>
  [own, ...others].some((known) => intersection(idsOf(known), ids).length > 1);

/**
 * Whether an id of a row can be somebody else's in another list by chance: they have another name and no common address.
 * Where another id of the row leads there as well, or it has no other, a ticket has passed to a colleague.
 */
const canBeOthers = (row: Row, id: string, owner: Found, context: ImportContext): boolean =>
  COUNT.test(id) &&
  uniq(row.ids).length > 1 &&
  isNamedAlike(row, owner, context) === false &&
  !hasAddress(row, owner) &&
  !isMeantTwice(row, recall(owner, context)) &&
  !isToldBefore(row, owner, context);

/** Whether one of its ids is that of somebody with its name. */
const hasNamesake = (row: Row, context: ImportContext): boolean =>
  row.ids.some((id) => {
    const owner = findOwner(id, context);
    return owner !== undefined && isNamedAlike(row, owner, context) === true;
  });

type Meant = Readonly<{ id: string; owner: Found }>;

/** What the ids of a list mean here: mostly what the rows name, or something that has another name or address. */
export type Compared = Readonly<{
  same: readonly Meant[];
  others: readonly (Meant & Readonly<{ row: Row }>)[];
}>;

export async function compareIds(
  records: readonly Fields[],
  read: (record: Fields) => Row,
  context: ImportContext,
): Promise<Compared> {
  const same: Meant[] = [];
  const others: Compared["others"][number][] = [];
  for (const [index, record] of records.entries()) {
    if (index % AT_ONCE === 0) await othersTurn();
    const row = attempt(read, record);
    const id = row instanceof Error ? undefined : row.ids.at(-1);
    const owner = id && COUNT.test(id) ? findOwner(id, context) : undefined;
    if (row instanceof Error || !id || !owner) continue;
    const isAlike = isNamedAlike(row, owner, context) ?? isAddressAlike(row, owner);
    if (isAlike === false && !hasAddress(row, owner)) others.push({ id, owner, row });
    else same.push({ id, owner: { _id: owner._id } });
  }
  return { same, others };
}

/** The other lists that have named somebody by an id. */
const listsOf = (id: string, { others }: Memory): readonly string[] =>
  others.filter((known) => idsOf(known).includes(id)).map(({ source }) => source);

/** How often the other lists have named somebody by the ids. */
async function countLists(
  meant: readonly Meant[],
  context: ImportContext,
): Promise<Readonly<Record<string, number>>> {
  const lists: string[] = [];
  for (const [index, { id, owner }] of meant.entries()) {
    if (index % AT_ONCE === 0) await othersTurn();
    lists.push(...listsOf(id, recall(owner, context)));
  }
  return countBy(lists);
}

/**
 * The lists that count their people for themselves: most of the ids that they have too are those of others there, and yet few
 * of all rows. A list of late changes can hold little else than tickets that have passed to colleagues.
 */
export async function findListsApart(
  { same, others }: Compared,
  rows: number,
  context: ImportContext,
): Promise<ReadonlySet<string>> {
  // A list of badges may have no addresses, and say some names in another way.
  const [certain, open] = partition(
    others,
    ({ id, owner, row }) =>
      canBeOthers(row, id, owner, context) &&
      ((addressIn(row) !== undefined && addressOf(owner) !== undefined) || hasNamesake(row, context)),
  );
  if (certain.length === 0 || certain.length >= rows / 2) return new Set();
  const known = await countLists([...same, ...open], context);
  const counts = Object.entries(await countLists(certain, context));
  return new Set(counts.flatMap(([list, count]) => (count > (known[list] ?? 0) ? list : [])));
}

/** Whether a list has meant somebody else by an id of a row: by another name, another address and not the same ids. */
function isOthers(row: Row, { values, ...known }: Memory): boolean {
  if (xor(idsOf(known), row.ids).length === 0) return false;
  const { email } = digestValues(row);
  return !(email && email === values["email"]?.[0]) && !hasSameName(row, { values }, false);
}

/**
 * Somebody's row by an id of their own. Of two columns one can hold what many share, such as "n/a" or the number of a company,
 * or numbers that the other one, or another list, has for somebody else.
 */
export function withOwnId(row: Row, context: ImportContext, apart: ReadonlySet<string>, told = row): Row {
  const id = row.ids.at(-1);
  const owner = findOwner(id, context);
  if (!id || !owner) return row;
  const known = recall(owner, context);
  const isApart = (): boolean =>
    listsOf(id, known).some((list) => apart.has(list)) || hasNamesake(told, context);
  const isMeant =
    known._id === undefined ? !(canBeOthers(told, id, owner, context) && isApart()) : !isOthers(row, known);
  if (isMeant) return row;
  const field = OUTSIDE_ID[context.collectionName];
  const ids = row.ids.slice(0, -1);
  const fields = { ...omit(row.fields, field), ...(ids.length > 0 && { [field]: ids.at(-1) }) };
  return withOwnId({ ...row, ids, fields }, context, apart, told);
}

/**
 * Refuses a list most of whose ids stand for others here. Two lists can each count from 1: the people, sessions or booths of
 * the one would become those of the other. A name that several have, such as "TBA", does not say which is which.
 */
export function refuseOtherNumbers(
  { same, others }: Compared,
  column: string,
  context: ImportContext,
  apart: ReadonlySet<string>,
): void {
  const [taken, known] = partition(
    others,
    ({ id, owner, row }) =>
      !isMeantTwice(row, recall(owner, context)) &&
      !isToldBefore(row, owner, context) &&
      withOwnId(row, context, apart).ids.at(-1) === id,
  );
  const titles = taken.map(({ id, owner, row }) => ({ id, ...titlesOf(row, owner) }));
  const [said, here] = [countBy(titles, "said"), countBy(titles, "here")];
  const isTelling = (title: string, all: Readonly<Record<string, number>>): boolean =>
    !title || all[title] === 1;
  const telling = titles.filter((title) => isTelling(title.said, said) && isTelling(title.here, here));
  if (telling.length > FEW && telling.length > same.length + known.length)
    throw new ImporterError(
      "Other Numbers",
      `Most of its ids, such as "${telling[0]?.id}", are those of other ${context.kind} here, which would become the ones of this list. If it counts for itself, import it without them: --map "${column}=". If they are right, import it with --accept-losses.`,
    );
}

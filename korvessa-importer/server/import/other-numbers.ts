import {
  hasAddress,
  isAddressAlike,
  isNamedAlike,
  isToldBefore,
  titlesOf,
} from "korvessa-importer/server/import/alike";
import type { ImportContext } from "korvessa-importer/server/import/context";
import { OUTSIDE_ID } from "korvessa-importer/server/import/fields";
import {
  digestValues,
  type Memory,
  recall,
  saidByAddress,
} from "korvessa-importer/server/import/last-import";
import { hasSameName, idsOf } from "korvessa-importer/server/import/other-ids";
import type { Row } from "korvessa-importer/server/import/row";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Fields } from "korvessa-platform/ejson";
import { othersTurn } from "korvessa-platform/turns";
import { attempt, countBy, omit, xor } from "korvessa-vendor/lodash";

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

/** Whether another id of a row leads to a record as well, or both say the same: then a ticket has passed to a colleague. */
const isMeantTwice = ({ ids }: Row, { others, ...own }: Memory): boolean =>
  ids.length > 1 &&
  [own, ...others].some((known) => idsOf(known).filter((id) => ids.includes(id)).length > 1);

/** Whether a list has meant somebody else by an id of a row: by another name, another address and not the same ids. */
function isOthers(row: Row, { values, ...known }: Memory): boolean {
  if (xor(idsOf(known), row.ids).length === 0) return false;
  const { email } = digestValues(row);
  return !(email && email === values["email"]?.[0]) && !hasSameName(row, { values }, false);
}

/**
 * Whether an id of a row is somebody else's in another list, since another one leads to whoever has its address. Without that
 * the lists may come from one system, which has passed a ticket on since.
 */
const isOthersElsewhere = (row: Row, owner: Found, context: ImportContext): boolean =>
  !hasAddress(row, owner) &&
  row.ids.some((id) => {
    const other = findOwner(id, context);
    return other !== undefined && hasAddress(row, other);
  });

/**
 * Somebody's row by an id of their own. Of two columns one can hold what many share, such as "n/a" or the number of a company,
 * or numbers that the other one, or another list, has for somebody else.
 */
export function withOwnId(row: Row, context: ImportContext, told = row): Row {
  const owner = findOwner(row.ids.at(-1), context);
  if (!owner) return row;
  const known = recall(owner, context);
  const isTheirs = known._id === undefined ? isOthersElsewhere(told, owner, context) : isOthers(row, known);
  if (!isTheirs) return row;
  const field = OUTSIDE_ID[context.collectionName];
  const ids = row.ids.slice(0, -1);
  const fields = { ...omit(row.fields, field), ...(ids.length > 0 && { [field]: ids.at(-1) }) };
  return withOwnId({ ...row, ids, fields }, context, told);
}

/**
 * Refuses a list most of whose ids stand for others here. Two lists can each count from 1: the people, sessions or booths of
 * the one would become those of the other. A name that several have, such as "TBA", does not say which is which.
 */
export async function refuseOtherNumbers(
  records: readonly Fields[],
  read: (record: Fields) => Row,
  columns: readonly string[],
  context: ImportContext,
): Promise<void> {
  const taken: Readonly<Record<"id" | "said" | "here", string>>[] = [];
  let known = 0;
  for (const [index, record] of records.entries()) {
    if (index % AT_ONCE === 0) await othersTurn();
    const row = attempt(read, record);
    const id = row instanceof Error ? undefined : row.ids.at(-1);
    const owner = id && COUNT.test(id) ? findOwner(id, context) : undefined;
    if (row instanceof Error || !id || !owner) continue;
    const isAlike = isNamedAlike(row, owner, context) ?? isAddressAlike(row, owner);
    if (
      isAlike === false &&
      !hasAddress(row, owner) &&
      !isMeantTwice(row, recall(owner, context)) &&
      !isToldBefore(row, owner, context) &&
      // Then the list goes on, and its ids have passed between its people.
      saidByAddress(row, context).length === 0
    )
      taken.push({ id, ...titlesOf(row, owner) });
    else known++;
  }
  const [said, here] = [countBy(taken, "said"), countBy(taken, "here")];
  const isTelling = (title: string, all: Readonly<Record<string, number>>): boolean =>
    !title || all[title] === 1;
  const telling = taken.filter((title) => isTelling(title.said, said) && isTelling(title.here, here));
  const others = columns.slice(0, -1).map((column) => `, and --map "${column}=" where that does so too`);
  if (telling.length > FEW && telling.length > known)
    throw new ImporterError(
      "Other Numbers",
      `Most of its ids, such as "${telling[0]?.id}", are those of other ${context.kind} here, which would become the ones of this list. If it counts for itself, import it without them: --map "${columns.at(-1)}="${others.join("")}. If they are right, import it with --accept-losses.`,
    );
}

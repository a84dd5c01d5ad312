import { idKey } from "korvessa-collections/collections/data-import/last-imports";
import { findInTheWay } from "korvessa-collections/collections/meetings/rules/in-the-way";
import { whileLeaving } from "korvessa-collections/collections/meetings/rules/leaving";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type { ImportContext, Outcome } from "korvessa-importer/server/import/context";
import { findMeeting, newPlaceIn } from "korvessa-importer/server/import/meetings";
import type { Row } from "korvessa-importer/server/import/row";
import { namesHere, nameWord } from "korvessa-importer/server/import/words";
import { getCollection } from "korvessa-platform/collection/registry";
import { BeginAnewError } from "korvessa-platform/collection/table";
import { atomic } from "korvessa-platform/collection/tables";
import { MethodError } from "korvessa-platform/errors";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type Save = (row: Row, context: ImportContext) => Outcome;

type Move = Readonly<{ meeting: Meeting; row: Row }>;

/** So many move in one transaction, while everybody else waits. */
const MOST = 60;

/** What is known of an import's meetings. */
type Known = Readonly<{
  /** What has become of those that have moved before their own rows came. */
  moved: Map<string, Outcome>;
  /** Those that cannot move before another one does. */
  stuck: Set<string>;
}>;

const imports = new WeakMap<ImportContext, Known>();

function knownIn(context: ImportContext): Known {
  const known = imports.get(context) ?? { moved: new Map(), stuck: new Set() };
  imports.set(context, known);
  return known;
}

/** What goes from the event leaves its place to others. */
export const noteGone = (context: ImportContext): void => knownIn(context).stuck.clear();

/** What the list says of a meeting. */
function findRow(meeting: Meeting, context: ImportContext): Row | undefined {
  const { _id, externalId } = meeting;
  const { sheet } = context;
  const calls = externalId ? [sheet.find(idKey(externalId))] : sheet.by(nameWord(namesHere(meeting)));
  return calls.find((call) => call && findMeeting(call.row, context)?._id === _id)?.row;
}

/** Adds a meeting to the moves, and those that have its new place. Answers whether all of them can move. */
function addWithOthers(move: Move, moves: Map<string, Move>, context: ImportContext): boolean {
  const { meeting, row } = move;
  const { stuck } = knownIn(context);
  const change = newPlaceIn(row, meeting, context);
  const canLeave = (id: string): boolean => {
    if (moves.has(id)) return true;
    const other = stuck.has(id) ? undefined : getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(id);
    const itsRow = other && findRow(other, context);
    return itsRow ? addWithOthers({ meeting: other, row: itsRow }, moves, context) : false;
  };
  const isMoving = Object.keys(change).length > 0 && moves.size < MOST;
  moves.set(meeting._id, move);
  const canMove = isMoving && findInTheWay(meeting, change).every(canLeave);
  if (!canMove) stuck.add(meeting._id);
  return canMove;
}

/** Saves a row whose place the others have left, or are about to. */
function saveMove({ meeting, row }: Move, save: Save, context: ImportContext): Outcome {
  try {
    return save(row, context);
  } catch (refusal) {
    if (!(refusal instanceof MethodError)) throw refusal;
    // Of two that want the same place the first one has it now. Without that one the other may move.
    const rivals = findInTheWay(meeting, newPlaceIn(row, meeting, context));
    for (const id of rivals.length > 0 ? rivals : [meeting._id]) knownIn(context).stuck.add(id);
    throw refusal;
  }
}

/**
 * Saves a row together with those of the meetings that have its new place, and another one by the same list: two that
 * change places would wait for each other.
 */
export const withOthers =
  (save: Save): Save =>
  (row, context) => {
    const { moved, stuck } = knownIn(context);
    try {
      const outcome = atomic(() => save(row, context));
      if (outcome.how === "ignored") return moved.get(outcome.id ?? "") ?? outcome;
      stuck.clear();
      return outcome;
    } catch (error) {
      const meeting = error instanceof MethodError ? findMeeting(row, context) : undefined;
      if (!meeting) throw error;
      const moves = new Map<string, Move>();
      try {
        if (!addWithOthers({ meeting, row }, moves, context) || moves.size === 1) throw error;
        const [, ...others] = moves.values();
        const ids = others.map((other) => other.meeting._id);
        const outcome = whileLeaving(ids, () => save(row, context));
        for (const [index, other] of others.entries()) {
          const move = (): Outcome => saveMove(other, save, context);
          moved.set(other.meeting._id, whileLeaving(ids.slice(index + 1), move));
        }
        stuck.clear();
        return outcome;
      } catch (refusal) {
        if (refusal instanceof BeginAnewError) throw refusal;
        // All of them or none: the row's transaction ends with what it was refused for at first.
        stuck.add(meeting._id);
        throw error;
      }
    }
  };

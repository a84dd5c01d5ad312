import { findInTheWay } from "korvessa-collections/collections/meetings/rules/in-the-way";
import { whileLeaving } from "korvessa-collections/collections/meetings/rules/leaving";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type { ImportContext, Outcome } from "korvessa-importer/server/import/context";
import { getCollection } from "korvessa-platform/collection/registry";
import { BeginAnewError } from "korvessa-platform/collection/table";
import type { Fields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Answers where and when a meeting takes place by the list, as far as that is news. */
type ChangeOf = (meeting: Meeting) => Readonly<Fields>;

type Move = Readonly<{ meeting: Meeting; change: Readonly<Fields> }>;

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

/** Adds to the first move those of the meetings in its way, and in theirs. Answers whether all of them can move. */
function addOthers(moves: Map<string, Move>, changeOf: ChangeOf, { stuck }: Known): boolean {
  for (const { meeting, change } of moves.values())
    for (const id of findInTheWay(meeting, change)) {
      if (moves.has(id)) continue;
      const other = stuck.has(id) ? undefined : getCollection(COLLECTIONS_NAMES.MEETINGS).findOne(id);
      const itsChange = other && changeOf(other);
      if (!itsChange || Object.keys(itsChange).length === 0 || moves.size === MOST) return false;
      moves.set(id, { meeting: other, change: itsChange });
    }
  return moves.size > 1;
}

/**
 * Saves what a row says of a meeting. Others that have its new place, and another one by the same list, move with it: two
 * that change places would wait for each other.
 */
export function saveWithOthers(
  meeting: Meeting,
  save: () => Outcome,
  changeOf: ChangeOf,
  context: ImportContext,
): Outcome {
  const known = knownIn(context);
  try {
    const outcome = save();
    if (outcome.how === "ignored") return known.moved.get(meeting._id) ?? outcome;
    known.stuck.clear();
    return outcome;
  } catch (error) {
    if (!(error instanceof MethodError)) throw error;
    const moves = new Map<string, Move>([[meeting._id, { meeting, change: changeOf(meeting) }]]);
    try {
      if (!addOthers(moves, changeOf, known)) throw error;
      const [, ...others] = moves.values();
      const ids = others.map((other) => other.meeting._id);
      const outcome = whileLeaving(ids, save);
      for (const [index, { meeting: other, change }] of others.entries()) {
        const move = (): Outcome => context.save(change, other, () => other._id);
        known.moved.set(other._id, whileLeaving(ids.slice(index + 1), move));
      }
      known.stuck.clear();
      return outcome;
    } catch (refusal) {
      if (refusal instanceof BeginAnewError) throw refusal;
      // All of them or none: the row's transaction ends with what it was refused for at first.
      for (const id of moves.keys()) known.stuck.add(id);
      throw error;
    }
  }
}

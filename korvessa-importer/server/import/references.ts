/*
 * Resolves what a row names into stored ids: a session by an outside id, and labels by their
 * names. The session lookup trusts the note of the same source first, and otherwise answers only
 * when a single session fits. Labels are worked out set by set from those the record has and the
 * last file's entries, which yields the ids to store, the entries to remember and the moves to
 * log.
 */
import { type Entry, findCalled, idKey } from "korvessa-collections/collections/data-import/last-imports";
import { ResultCache } from "korvessa-collections/collections/helpers/result-cache";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type { ImportContext, Move } from "korvessa-importer/server/import/context";
import type { Lists, Memory } from "korvessa-importer/server/import/last-import";
import { compareList, namedElsewhere } from "korvessa-importer/server/import/lists";
import type { Row } from "korvessa-importer/server/import/row";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { difference, uniq, uniqBy } from "korvessa-vendor/lodash";

const { LABELS, MEETINGS } = COLLECTIONS_NAMES;

/** A name or an id in a row, which may have come as a number. */
export const nameIn = ({ fields }: Row, field: string): string | undefined => {
  const value = fields[field];
  // A cell of blanks gives an empty string, not undefined; a number such as 42 gives "42".
  return typeof value === "string" || typeof value === "number" ? String(value).trim() : undefined;
};

/** The session that a list calls by an id: one of its own first, else the only one that has it. */
export function findSessionByOutsideId(
  externalId: string | undefined,
  { community: { _id: communityId }, source }: Pick<ImportContext, "community" | "source">,
): Meeting | undefined {
  if (!externalId) return undefined;
  const find = (selector: object): readonly Meeting[] =>
    getCollection(MEETINGS)
      .find({ ...selector, communityId, removedAt: null, isPrivate: { $ne: true } })
      .fetch();
  const noted = findCalled({ key: idKey(externalId) }, communityId, "sessions");
  const own = noted.find((note) => note.source === source);
  // The noted session may be removed or private by now: then nothing is found, and the search
  // below goes on.
  const [found] = own ? find({ _id: own.recordId }) : [];
  if (found) return found;
  const listed = find({ _id: { $in: noted.map(({ recordId }) => recordId) } });
  // One session can be found both by its field and by a note; without `uniqBy` it would count as
  // two and be given up.
  const [only, ...others] = uniqBy([...find({ externalId }), ...listed], "_id");
  return others.length === 0 ? only : undefined;
}

/** Thousands of rows name the same few labels. */
const knownLabels = new ResultCache<string>({ keyPrefix: "imported-labels" });

/** The labels of a record, and those that the last file has named. */
type Labels = Readonly<{ present: readonly string[] | undefined; before: Memory }>;

/**
 * The labels that a record has after the row, each set by itself. Those that it has `earned` here stay in any case.
 */
export function labelsAfter(
  { labels }: Row,
  { present = [], before }: Labels,
  context: ImportContext,
  earned: () => readonly string[] = () => [],
): Readonly<{ fields: Readonly<{ labelsIds?: readonly string[] }>; lists: Lists; moves: readonly Move[] }> {
  const { collectionName } = context;
  const communityId = context.community._id;
  const collection = getCollection(LABELS);
  const lists: Record<string, readonly Entry[]> = {};
  const moves: Move[] = [];
  let labelsIds = present;
  for (const [labelSetId, names] of Object.entries(labels)) {
    const list = `labels.${labelSetId}`;
    const last = before.lists[list] ?? [];
    // The id noted last time goes first, so a label renamed since is not created again under its
    // old name.
    const known = new Map(last.map(([name, id]) => [name, id]));
    const now = uniq(names).map((name) => {
      const label = { name, communityId, collectionName, labelSetId };
      return { name, id: known.get(name) ?? knownLabels.recall(label, () => collection.findOrCreate(label)) };
    });
    const isHere = (id: string): boolean => present.includes(id);
    const change = compareList(last, namedElsewhere(before, list), now, isHere);
    lists[list] = change.entries;
    // With present [a, b] of this set and now [b, c], overwriting brings c and takes a, whoever
    // set it.
    const came = context.overwrites(list)
      ? difference(
          now.map(({ id }) => id),
          present,
        )
      : change.came;
    // Keeps to this set, so overwriting one set leaves the labels of others alone.
    const others = (): readonly string[] =>
      collection
        .find({ _id: { $in: [...present] }, labelSetId }, { fields: { _id: 1 } })
        .map(({ _id }) => _id);
    const gone = context.overwrites(list)
      ? difference(
          others(),
          now.map(({ id }) => id),
        )
      : change.gone.filter(isHere);
    const lost = gone.length > 0 ? difference(gone, earned()) : [];
    if (came.length + lost.length === 0) continue;
    // Builds on `labelsIds`, not `present`, so that changes from earlier sets in the loop are
    // kept.
    labelsIds = uniq([...difference(labelsIds, lost), ...came]);
    const nameOf = (id: string): string => collection.findOne(id)?.name ?? "";
    moves.push({ list, came: came.map(nameOf), went: lost.map(nameOf) });
  }
  // Any change has made a new array, so the same array means there is nothing to write.
  return { fields: labelsIds === present ? {} : { labelsIds }, lists, moves };
}

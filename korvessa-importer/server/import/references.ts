import { ResultCache } from "korvessa-collections/collections/helpers/result-cache";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type { ImportContext } from "korvessa-importer/server/import/context";
import type { Row } from "korvessa-importer/server/import/row";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { difference, uniq } from "korvessa-vendor/lodash";

const { LABELS, MEETINGS, PEOPLE_PROFILES, USERS } = COLLECTIONS_NAMES;

/** A name or an id in a row, which may have come as a number. */
export const nameIn = ({ fields }: Row, field: string): string | undefined => {
  const value = fields[field];
  return typeof value === "string" || typeof value === "number" ? String(value).trim() : undefined;
};

/** The community's people of these ids of an outside system, or e-mail addresses. Who has not been imported is left out. */
export function findPeopleIds(
  known: readonly string[],
  { community }: Pick<ImportContext, "community">,
): string[] {
  const { _id: communityId, accountId } = community;
  const profiles = getCollection(PEOPLE_PROFILES);
  return uniq(
    known.flatMap((id) => {
      const profile = profiles.findOne({ "membership.externalId": id, communityId, removedAt: null });
      if (profile) return profile.personId;
      const [person] = id.includes("@") ? getCollection(USERS).getPeopleByEmails([id], accountId) : [];
      return person && profiles.findOne({ personId: person._id, communityId, removedAt: null })
        ? person._id
        : [];
    }),
  );
}

/** The session that an outside system knows by this id. It numbers private meetings for themselves. */
export const findSessionByOutsideId = (
  externalId: string | undefined,
  { community }: Pick<ImportContext, "community">,
): Meeting | undefined =>
  externalId
    ? getCollection(MEETINGS).findOne({
        communityId: community._id,
        removedAt: null,
        isPrivate: { $ne: true },
        externalId,
      })
    : undefined;

/** Thousands of rows name the same few labels. */
const knownLabels = new ResultCache<string>({ keyPrefix: "imported-labels" });

/**
 * The labels that a record has after the row: of the sets that it names those of these names, of all others the same.
 * Those that it has `earned` here stay in any case.
 */
export function labelsAfter(
  { labels }: Row,
  present: readonly string[],
  { community: { _id: communityId }, collectionName }: ImportContext,
  earned: () => readonly string[] = () => [],
): Readonly<{ labelsIds?: string[] }> {
  const sets = Object.keys(labels);
  if (sets.length === 0) return {};
  const collection = getCollection(LABELS);
  const replaced = collection
    .find({ _id: { $in: [...present] }, labelSetId: { $in: sets } }, { fields: { _id: 1 } })
    .map(({ _id }) => _id);
  const named = Object.entries(labels).flatMap(([labelSetId, names]) =>
    names.map((name) => {
      const label = { name, communityId, collectionName, labelSetId };
      return knownLabels.recall(label, () => collection.findOrCreate(label));
    }),
  );
  const kept = difference(present, difference(replaced, named, earned()));
  return { labelsIds: uniq([...kept, ...named]) };
}

/*
 * Looks up one person's profile in a community and gives its label ids, or an empty list if
 * person, profile or labels are missing.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The labels that a person has in an event. */
export function labelsOf(personId: string | undefined, communityId: string): readonly string[] {
  if (!personId) return [];
  const profile = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne(
    { personId, communityId },
    { fields: { labelsIds: 1 } },
  );
  return profile?.labelsIds ?? [];
}

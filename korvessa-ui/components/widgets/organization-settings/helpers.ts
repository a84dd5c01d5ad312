import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** The full names of people whose profiles the browser has, by their ids. */
export function generateProfilesObj(
  peopleIds: readonly string[],
  communityId: string,
): Readonly<Record<string, string>> {
  if (peopleIds.length === 0) return {};
  const fields = { firstName: 1, lastName: 1, personId: 1 } as const;
  return Object.fromEntries(
    getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES)
      .findBy("peopleIds", { peopleIds: [...peopleIds], communityId }, { fields })
      .map((profile) => [profile.personId, profile.getFullName()]),
  );
}

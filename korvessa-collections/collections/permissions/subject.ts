import { getCollection } from "korvessa-platform/collection/registry";
import type { FieldChoice } from "korvessa-platform/documents/types";
import type { Fields } from "korvessa-platform/ejson";
import { ResultCache } from "korvessa-collections/collections/helpers/result-cache";
import AnonymousProfile from "korvessa-collections/models/people/anonymous/profile";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/**
 * Who acts, or what is acted on, as permissions see it. A record says by itself which roles it has: their records,
 * or the names of built-in ones. `when` tells how somebody who acts is related to it.
 */
export type Bearer = Readonly<{
  _id?: string | undefined;
  removedAt?: Date | undefined;
  isVisitor?: boolean | undefined;
  getRoles?(): readonly Readonly<{ _id: string; labelId?: string | undefined }>[] | null | undefined;
  _roles?(): readonly string[];
  when?(source: unknown): string | null | undefined;
}>;

/** A user's or profile's id, a profile, or nobody: a visitor. */
export type Source = string | Bearer | null | undefined;

/** Those who were asked about lately: a page asks once for each of its parts. */
const known = new ResultCache<Bearer>({ keyPrefix: "permission-subjects" });

/** The profile with which somebody takes part in the community; the visitor's when they do not, or no longer. */
export function subjectOf(source: Source, communityId: string): Bearer {
  if (typeof source === "string" && source !== "")
    return known.recall([source, communityId], () => profileOf(source, communityId));
  return source && !source.removedAt ? source : new AnonymousProfile({ communityId });
}

/** The same for a user of whom nothing but their roles counts: what else their profile says may change unnoticed. */
export const rolesBearerOf = (userId: string | null, communityId: string): Bearer =>
  userId ? profileOf(userId, communityId, { rolesIds: 1 }) : new AnonymousProfile({ communityId });

function profileOf(userOrProfileId: string, communityId: string, fields?: FieldChoice): Bearer {
  const { table } = getCollection(COLLECTIONS_NAMES.PEOPLE);
  const people = table.find({ selector: { userId: userOrProfileId }, fields: { _id: 1 } });
  const own: Fields =
    people.length > 0 ? { personId: { $in: people.map(({ _id }) => _id) } } : { _id: userOrProfileId };
  const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
  const wanted = { ...own, communityId, removedAt: null };
  return profiles.findOne(wanted, { fields }) ?? new AnonymousProfile({ communityId });
}

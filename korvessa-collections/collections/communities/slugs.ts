import { getCollection } from "korvessa-platform/collection/registry";
import { MethodError } from "korvessa-platform/errors";
import { sluggify, sluggifyUnique } from "korvessa-schema/types/helpers/domain-slug";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SITES } from "korvessa-utilities/constants/sites";

export const SLUG_REFUSED = "slug-refused";

/** Whether no community, or only this one, has the slug in its address. */
export const isSlugFree = (slug: string, communityId?: string): boolean =>
  getCollection(COLLECTIONS_NAMES.COMMUNITIES)
    .find({ slug, ...(communityId && { _id: { $ne: communityId } }) }, { fields: { _id: 1 } })
    .count() === 0;

/** Host names end with a letter or digit, and the suffix of a website leads to another community. */
const canBeHost = (slug: string): boolean =>
  /[a-z0-9]$/.test(slug) && !slug.endsWith(SITES.WEBSITE.subdomainSuffix);

/** A slug made of the text that no community has yet. A text without a plain letter gives a neutral one. */
export const createUniqueSlug = (text: string): string =>
  sluggifyUnique(text.replace(/^[^a-z0-9]+/i, "") || "event", (slug) => canBeHost(slug) && isSlugFree(slug));

/** Refuses a text that cannot be the slug of a new community, or of the given one. */
export function requireFreeSlug(text: unknown, communityId?: string): void {
  const slug = typeof text === "string" ? sluggify(text) : "";
  const refuse = (reason: string): never => {
    throw new MethodError(SLUG_REFUSED, `The slug "${String(text)}" ${reason}`);
  };
  if (!slug || !canBeHost(slug) || !/^[a-z0-9]/.test(slug))
    refuse("cannot begin an address: it needs letters from a to z or digits at both ends");
  if (!isSlugFree(slug, communityId)) refuse("is taken by another event");
}

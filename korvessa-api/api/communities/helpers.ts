import { getCollection } from "korvessa-platform/collection/registry";
import { sluggifyUnique } from "korvessa-schema/types/helpers/domain-slug";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Whether no community, or only this one, has the slug in its address. */
export const isSlugFree = (slug: string, communityId?: string): boolean =>
  getCollection(COLLECTIONS_NAMES.COMMUNITIES)
    .find({ slug, ...(communityId && { _id: { $ne: communityId } }) }, { fields: { _id: 1 } })
    .count() === 0;

/** A slug made of the text that no community has yet. */
export const createUniqueSlug = (text: string): string => sluggifyUnique(text, (slug) => isSlugFree(slug));

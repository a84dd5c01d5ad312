import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { SeededIds } from "korvessa-platform/methods/seeded-ids";
import type { CopiedIds } from "korvessa-collections/collections/communities/data-creators/helpers";
import type { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { omitBy } from "korvessa-vendor/lodash";

/** One event's content on its way into another one. */
export type Cloning = Readonly<{
  communityId: string;
  baseCommunityId: string;
  /** The copies of labels, by the ids of the originals; so the other two. */
  targetLabelsIdBySourceId: CopiedIds;
  attributesIdsBySourceId: CopiedIds;
  surveysIdsBySourceId: CopiedIds;
}>;

/** Answers the copy of what an id names; nothing when it has none. */
export type Resolver = (id: string) => string | undefined;

export type Resolvers = Readonly<Record<string, Resolver>>;

type Content = (typeof COLLECTIONS_NAMES)[
  | "FILTERS"
  | "IMAGES"
  | "LINKS"
  | "MAPS"
  | "MAPS_FEATURES"
  | "NAV_LINKS"
  | "PAGES"
  | "PAGE_ROUTES"
  | "RESOURCES_LOCATIONS"
  | "SITES"
  | "STYLE_SETTINGS"
  | "WIDGET_CONFIGS"];

/**
 * The id that a copy has, or will have. It follows from the original's, so references are right whatever is copied
 * first, and a copy that was interrupted goes on without making anything twice.
 */
export const copyIdOf = ({ communityId }: Cloning, id: string): string => new SeededIds(communityId).next(id);

/** A document of the event from which is copied. */
export function findOriginal(name: Content, _id: string, { baseCommunityId }: Cloning): Document | undefined {
  const selector = { _id, communityId: baseCommunityId };
  return getCollection(name).table.find({ selector, limit: 1 })[0];
}

export const isCloned = (name: Content, _id: string): boolean =>
  getCollection(name).table.count({ selector: { _id }, limit: 1 }) > 0;

/**
 * The same fields with every reference led to the copy; those to what has none are left out. Fields with a resolver
 * hold ids. Labels are also found where nothing says that an id stands there, as in filters.
 */
export function redirected(fields: Readonly<Fields>, resolvers: Resolvers, cloning: Cloning): Fields {
  const byName = new Map(Object.entries(resolvers));
  const labels = new Map(Object.entries(cloning.targetLabelsIdBySourceId));
  const redirect = (value: unknown, name?: string): unknown => {
    const resolve = name === undefined ? undefined : byName.get(name);
    if (typeof value === "string") return resolve ? resolve(value) : (labels.get(value) ?? value);
    if (Array.isArray(value))
      return value.flatMap((element) => {
        const copy = redirect(element, name);
        return copy === undefined ? [] : [copy];
      });
    return isFields(value) ? redirectAll(value) : value;
  };
  const redirectAll = (given: Readonly<Fields>): Fields =>
    omitBy(
      Object.fromEntries(Object.entries(given).map(([name, value]) => [name, redirect(value, name)])),
      (value) => value === undefined,
    );
  return redirectAll(fields);
}

/**
 * Stores a copy just as the original is stored. The schema has checked that one; it would take a setting that is
 * switched off for one that nobody has made, and give it its default.
 */
export function store(name: Content, document: Readonly<Fields>, _id: string, cloning: Cloning): string {
  const now = new Date();
  const { communityId } = cloning;
  const copy = { ...document, _id, communityId, createdAt: now, updatedAt: now };
  return getCollection(name).insert(copy, { noHooks: true, bypassCollection2: true });
}

import type { Collection, FindOptions } from "korvessa-platform/collection/collection";
import type { Cursor } from "korvessa-platform/collection/cursor";
import type { Collections } from "korvessa-platform/collection/registry";
import { getCollection } from "korvessa-platform/collection/registry";
import type { RouteParams } from "korvessa-ui/router/routes";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { compose } from "korvessa-ui/util/compose/composer";
import { composeWithTracker } from "korvessa-ui/util/compose/compose-with-tracker";
import type { Mapper } from "korvessa-ui/util/compose/compose-with-tracker";
import type { CollectionName } from "korvessa-utilities/constants/collections-names";
import type { Terms } from "korvessa-utilities/lib/query-builder/query-builder";
import type { ComponentType } from "korvessa-vendor/react";

/** The properties of a container as its mapper finds them: what the parent and the outer composers have given. */
export type Props = Readonly<Record<string, unknown>>;

/** Properties of these names may be given. */
export type May<Names extends string> = Readonly<{ [Name in Names]?: unknown }>;

export type RouteProps = Readonly<{ routeParams?: RouteParams | undefined }>;

export type CommunityProps = Readonly<{ communityId?: string | null | undefined }>;

/** What the views get of a collection. */
export type RecordIn<Name extends CollectionName> = Collections[Name]["record"];

/** Makes further terms, or the id, of a container's properties. */
export type FromProps<Needed, Result> = (props: Needed) => Result;

type Settings = Readonly<{
  /** Names the inner component in the developer tools. */
  displayName: string;
  composerName: string;
  propsToWatch: readonly string[];
  shouldSubscribe?: ((props: Props, next: Props) => boolean) | undefined;
}>;

/** The view inside a data composer, under a name that says what was brought. */
const named =
  (displayName: string) =>
  (View: ComponentType<Props>): ComponentType<Props> => {
    const Named = (props: Props) => <View {...props} />;
    Named.displayName = displayName;
    return Named;
  };

/** What the factories of data composers have in common. Their own signatures say what is added and needed. */
export const dataComposer = (
  mapper: Mapper<Props, Props>,
  { displayName, composerName, propsToWatch, shouldSubscribe }: Settings,
): Composer<Props, Props> => {
  const watching = { propsToWatch, ...(shouldSubscribe && { shouldSubscribe }) };
  return compose(composeWithTracker(mapper, watching, { composerName }), named(displayName));
};

/** The name that a screen gives to a property, else the usual one: then the type parameter stands for that. */
export function propNameOr<Prop extends string>(given: Prop | undefined, usual: string): Prop;
export function propNameOr(given: string | undefined, usual: string): string {
  return given ?? usual;
}

type Queryable = Readonly<{
  findBy(filterType: string, terms: Terms, options?: FindOptions): Cursor<unknown>;
}>;

const isQueryable = (collection: Collection): collection is Collection & Queryable => "findBy" in collection;

/** A collection with named queries, for those who learn only from their options which one it is. */
export function queryable(name: CollectionName): Collection & Queryable {
  const collection: Collection = getCollection(name);
  if (!isQueryable(collection)) throw new Error("collection must mixin queryable2");
  return collection;
}

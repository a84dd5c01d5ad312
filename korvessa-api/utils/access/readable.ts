import type { Collection } from "korvessa-platform/collection/collection";
import type { Cursor } from "korvessa-platform/collection/cursor";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Query } from "korvessa-platform/collection/table";
import { compileSelector } from "korvessa-platform/documents/selector";
import type { Document, FieldChoice, Selector } from "korvessa-platform/documents/types";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import { queryKey } from "korvessa-platform/live/query-key";
import type { PublishedCursor, PublishedPart } from "korvessa-platform/publications/publish";
import { StoredCollection } from "korvessa-collections/collections/helpers/stored";
import type { Queryable } from "korvessa-collections/collections/mixins/queryable2";
import type { ReadAttribute } from "korvessa-platform/schema/readers";
import { textOf } from "korvessa-utilities/common/operation";
import { type CollectionName, COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { INVALID_ERROR, PERMISSION_DENIED_ERROR } from "korvessa-utilities/constants/errors";
import { namesOnlyFieldsOf } from "korvessa-utilities/lib/query-builder/named-fields";
import type { Terms } from "korvessa-utilities/lib/query-builder/query-builder";
import { exists, omit, partition } from "korvessa-vendor/lodash";
import { textsWanted, valuesNamedIn } from "./named-values";
import { type Rule, RULES } from "./rules";
import { inReadableTexts } from "./searched-texts";
import { SharedAnswer } from "./shared-answer";
import { textsIn, type Viewer } from "./viewer";

/** Documents that a viewer may read, with the fields that they get of them. */
export type Part = Readonly<{
  cursor: Cursor<unknown>;
  fields: FieldChoice;
  /** Whether it is this viewer's alone. The others many viewers share. */
  isPersonal?: boolean;
}>;

const NOTHING: Selector = { _id: { $in: [] } };
const NOT_REMOVED: Selector = { removedAt: null };

/** What fulfils all conditions. Each is named once: every reader keeps some selectors of their own, and equal ones are shared. */
function and(...selectors: readonly Selector[]): Selector {
  const joined: Fields = {};
  const others: Selector[] = [];
  const join = (selector: Selector): void => {
    for (const name of Object.keys(selector)) {
      const condition = selector[name];
      if (name === "$and" && Array.isArray(condition) && condition.every(isFields)) condition.forEach(join);
      else if (!Object.hasOwn(joined, name)) joined[name] = condition;
      else if (queryKey(joined[name]) !== queryKey(condition)) others.push({ [name]: condition });
    }
  };
  selectors.forEach(join);
  return others.length > 0 ? { $and: [joined, ...others] } : joined;
}

const or = (conditions: readonly Selector[]): Selector =>
  conditions.length === 1 && conditions[0]
    ? conditions[0]
    : { $or: conditions.length > 0 ? conditions : [NOTHING] };

const rules: ReadonlyMap<string, Rule> = new Map(Object.entries(RULES));

function ruleOf(collection: Collection): Rule {
  const rule = rules.get(collection._name ?? "");
  if (!rule) throw new Error(`No rule says who may read ${collection._name}`);
  return rule;
}

/** Where the documents must belong; `undefined` when the viewer is in no such place. */
function placeOf({ within }: Rule, { accountId, communityId }: Viewer): Selector | undefined {
  if (within === "anywhere") return {};
  if (within === "account") return accountId ? { accountId } : undefined;
  return communityId ? { communityId } : undefined;
}

/** Whether a selector leaves out all that is described by these values, as a list of other people does one's own. */
const excludes = (selector: Selector, values: Selector): boolean =>
  Object.entries(values).some(
    ([field, value]) =>
      typeof value === "string" && valuesNamedIn(selector, field)?.includes(value) === false,
  );

/** Whether a selector lets through nothing but what is described by these values. */
const asksOnlyFor = (selector: Selector, values: Selector): boolean =>
  Object.entries(values).every(
    ([field, value]) =>
      typeof value === "string" && valuesNamedIn(selector, field)?.every((named) => named === value) === true,
  );

/** More documents are not read to find out which others they name. */
const FEW = 200;

/** The values that a field has among few documents; `undefined` when there are many. */
function valuesAmongFew(
  collection: StoredCollection,
  selector: Selector,
  field: string,
): readonly string[] | undefined {
  const found = collection.find(selector, { fields: { [field]: 1 }, limit: FEW + 1 }).documents();
  return found.length > FEW ? undefined : textsIn(found, field);
}

/** The documents that name one of another collection which the viewer may read. */
function readableWith(
  { field, of, by = "_id", that = {}, unless }: NonNullable<Rule["onlyWith"]>,
  collection: StoredCollection,
  selector: Selector,
  viewer: Viewer,
): Selector {
  const values = valuesNamedIn(selector, field) ?? valuesAmongFew(collection, selector, field);
  const query = { selector: and(values ? { [by]: { $in: values } } : {}, that) };
  const readable = { [field]: { $in: new Found(partsOf(storedCollection(of), query, viewer)).values(by) } };
  return unless ? or([unless, readable]) : readable;
}

/** What a viewer reads as an administrator: all that belongs to the community, or to those who take part in it. */
function administeredBy(
  rule: Rule,
  collection: StoredCollection,
  asked: Selector,
  viewer: Viewer,
): Selector | undefined {
  if (!viewer.isAdministrator || rule.evenFromAdministrators) return undefined;
  if (rule.administered) return rule.administered(viewer, asked);
  if (!rule.within) return {};
  return rule.onlyWith && readableWith(rule.onlyWith, collection, asked, viewer);
}

/** The community's own fields of these documents, some of which are not for visitors. */
const attributesOf = ({ _name }: Collection, { communityId, isMember }: Viewer): readonly ReadAttribute[] =>
  !isMember && communityId
    ? getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES)
        .find(
          { communityId, collectionName: _name, displaySignedInUsers: true },
          { fields: { name: 1, displaySignedInUsers: 1 } },
        )
        .fetch()
    : [];

const choose = (names: readonly string[], isKept: 0 | 1): FieldChoice =>
  Object.fromEntries(names.map((name) => [name, isKept]));

/** What others get of documents that they only see in outline. */
function outlineOf({ inOutline }: Rule, forVisitors: FieldChoice | undefined): FieldChoice | undefined {
  const { without = [], only } = inOutline ?? {};
  return only ? choose(only, 1) : forVisitors && { ...forVisitors, ...choose(without, 0) };
}

/**
 * What a viewer gets of a query's answer. As one list, if they page through it or count it; else in parts that many
 * viewers share, and with all fields of what is their own.
 */
function partsOf(collection: StoredCollection, query: Query, viewer: Viewer, isOneList = false): Part[] {
  const rule = ruleOf(collection);
  const place = placeOf(rule, viewer);
  if (!place) return [];
  const { _name: name } = collection;
  const { communityId } = viewer;
  const asked = and(query.selector, place, NOT_REMOVED);
  const part = (condition: Selector, fields: FieldChoice, isPersonal = false): Part => ({
    cursor: collection.find(and(inReadableTexts(asked, { name, communityId, fields }), condition), {
      ...query,
      fields,
    }),
    fields,
    isPersonal,
  });

  const administered = administeredBy(rule, collection, asked, viewer);
  const allFields = administered && collection.readableFields("administrators");
  const administeredParts = administered && allFields ? [part(administered, allFields)] : [];
  if (administered && !rule.administered) return administeredParts;

  const attributes = attributesOf(collection, viewer);
  const fields = collection.readableFields(viewer.isMember ? "members" : "everyone", attributes);

  const own = rule.own?.(viewer, asked);
  const ownFields = own && !excludes(asked, own) && collection.readableFields("owner");
  // Who asks for what is their own gets all of it at once. The others have no part in it.
  if (own && ownFields && !isOneList && asksOnlyFor(asked, own))
    return [...administeredParts, part(own, ownFields, true)];

  const condition = fields && rule.open?.(viewer, asked);
  const open =
    condition && rule.onlyWith
      ? and(condition, readableWith(rule.onlyWith, collection, and(asked, condition), viewer))
      : condition;
  const also = fields && rule.also?.(viewer, asked);
  const brief = rule.inOutline?.of(viewer, asked);
  const outline = brief && outlineOf(rule, collection.readableFields("everyone", attributes));
  if (fields && isOneList && (open || also)) {
    // Most people find nothing in a list that is open to them alone: they share its pages.
    const isPersonal = also && collection.find(and(asked, also), { limit: 1 }).count() > 0;
    return [part(or([open, isPersonal ? also : undefined].filter(exists)), outline ?? fields, isPersonal)];
  }
  const split = (one: Selector | undefined, isPersonal: boolean): Part[] => {
    if (!one || !fields) return [];
    return brief && outline
      ? [part(and(one, { $nor: [brief] }), fields, isPersonal), part(and(one, brief), outline, isPersonal)]
      : [part(one, fields, isPersonal)];
  };
  return [
    ...administeredParts,
    ...split(open, false),
    // What is open to all comes as everybody gets it, not once more for them. A limited list needs their own too.
    ...split(also && open && !query.limit ? and(also, { $nor: [open] }) : also, true),
    ...(own && ownFields ? [part(own, ownFields, true)] : []),
  ];
}

/** The collection of a name, which holds what its schema describes. */
function storedCollection(name: CollectionName): StoredCollection {
  const collection: Collection = getCollection(name);
  if (collection instanceof StoredCollection) return collection;
  throw new Error(`${name} is no collection with a schema`);
}

const isQueryable = (collection: StoredCollection): collection is StoredCollection & Queryable =>
  "findBy" in collection;

/** What only the server may say about a query. */
const SERVER_TERMS = ["_skipPermissions", "disablePermissionCheck"];

/** An empty list of ids means all documents to a named query; to one who asks for documents by id it means none. */
const asksForNothing = (filterType: string, { ids }: Terms): boolean =>
  filterType === "ids" && Array.isArray(ids) && ids.length === 0;

/** What a viewer may read of the documents that a selector finds. Values from a client must have been checked. */
export const selectReadable = (viewer: Viewer, name: CollectionName, query: Query): Found =>
  new Found(partsOf(storedCollection(name), query, viewer));

/** Whether a document names one of another collection which the viewer may read. */
function namesReadable(
  { field, of, by = "_id", that = {}, unless }: NonNullable<Rule["onlyWith"]>,
  document: Document,
  viewer: Viewer,
): boolean {
  if (unless && compileSelector(unless)(document).matches) return true;
  return textsIn([document], field).some((value) => mayRead(viewer, of, and({ [by]: value }, that)));
}

/**
 * Whether a viewer may read the document that a selector names. What is open to many is asked for first: mostly nobody
 * need look for what is their own.
 */
export function mayRead(viewer: Viewer, name: CollectionName, selector: Selector): boolean {
  const collection = storedCollection(name);
  const rule = ruleOf(collection);
  const place = placeOf(rule, viewer);
  if (!place) return false;
  const asked = and(selector, place, NOT_REMOVED);
  const find = (condition: Selector | undefined): Document | undefined =>
    condition && collection.find(and(asked, condition), { limit: 1 }).documents()[0];
  const fields = collection.readableFields(
    viewer.isMember ? "members" : "everyone",
    attributesOf(collection, viewer),
  );
  const open = fields && find(rule.open?.(viewer, asked));
  if (open && (!rule.onlyWith || namesReadable(rule.onlyWith, open, viewer))) return true;
  if (fields && find(rule.also?.(viewer, asked))) return true;
  if (collection.readableFields("owner") && find(rule.own?.(viewer, asked))) return true;
  const administered = administeredBy(rule, collection, asked, viewer);
  return Boolean(administered && collection.readableFields("administrators") && find(administered));
}

/**
 * What a viewer may read of the documents that others name in a field; `by` is their own field of that value. What many
 * viewers share is followed for all of them together: whoever joins a crowd costs no more than one message to each.
 */
export function selectNamedBy(
  founds: readonly Found[],
  field: string,
  viewer: Viewer,
  name: CollectionName,
  by = field,
): PublishedPart[] {
  const collection = storedCollection(name);
  const naming = founds.flatMap(({ parts }) => parts);
  const [own, everybodys] = partition(naming, ({ isPersonal }) => isPersonal);
  const ownIds = new Found(own).values(field);
  const known = ownIds.length > 0 ? partsOf(collection, { selector: { [by]: { $in: ownIds } } }, viewer) : [];
  const named = new Found(everybodys);
  const open = partsOf(collection, { selector: {} }, viewer).filter(({ isPersonal }) => !isPersonal);
  return [
    ...new Found(known).published(),
    ...open.map(({ cursor: { query }, fields }) => ({
      question: [
        query.selector,
        field,
        by,
        ...everybodys.map(({ cursor }) => [cursor.table.name, omit(cursor.query, "fields")]),
      ],
      collectionName: name,
      values: () => named.values(field),
      find: (values: readonly string[]) =>
        collection.find(and({ [by]: { $in: values } }, query.selector), { fields }),
      fields,
    })),
  ];
}

/** Whether a query searches by others' ids only with those that its reader may know. */
function asksWithKnownIds(viewer: Viewer, { selector, sort }: Query, field: string, of: CollectionName) {
  const ids = textsWanted(selector, field);
  if (!ids || (typeof sort === "object" && Object.keys(sort).includes(field))) return false;
  if (ids.length === 0) return true;
  const known = selectReadable(viewer, of, { selector: { _id: { $in: ids } } }).values();
  return ids.every((id) => known.includes(id));
}

type FindOptions = Readonly<{
  isOneList?: boolean;
  /** Only among these documents; never made of unchecked terms. */
  among?: Selector;
}>;

/**
 * What a viewer may read of a named query's answer. Terms can come from a client: they narrow what they find, in the
 * viewer's own community, and may name no field that they do not get.
 */
export function findReadable(
  viewer: Viewer,
  name: CollectionName,
  filterType: string,
  terms: Terms,
  { isOneList, among = {} }: FindOptions = {},
): Found {
  const collection = storedCollection(name);
  // A client can ask how long any list is.
  if (!isQueryable(collection)) throw new MethodError(INVALID_ERROR, `${name} has no named queries`);
  const { communityId, accountId } = viewer;
  const asked = { ...omit(terms, SERVER_TERMS), communityId, accountId };
  if (asksForNothing(filterType, asked)) return new Found([]);
  const { query } = collection.findBy(filterType, asked, { disablePermissionCheck: true });
  const findableBy = viewer.isAdministrator ? {} : (ruleOf(collection).findableBy ?? {});
  if (!Object.entries(findableBy).every(([field, of]) => asksWithKnownIds(viewer, query, field, of)))
    return new Found([]);
  // Whoever wants to know in which order the answer is, as for paper, reads it as one list too.
  const isPaged = (query.limit ?? 0) > 1 || (query.skip ?? 0) > 0 || Boolean(textOf(terms, "resultId"));
  const wanted = { ...query, selector: and(query.selector, among) };
  const parts = partsOf(collection, wanted, viewer, isOneList ?? isPaged);
  if (!parts.every(({ fields }) => namesOnlyFieldsOf(omit(fields, Object.keys(findableBy)), asked)))
    throw new MethodError(
      PERMISSION_DENIED_ERROR,
      "You may not search or sort by a field that you cannot read.",
    );
  return new Found(parts);
}

const counts = new SharedAnswer(({ name, selector }: Readonly<{ name: string; selector: Selector }>) =>
  getCollection(name).find(selector).count(),
);

type Asked = Readonly<{ name: string; query: Query; field: string }>;

/** What a list holds in a field changes less often than the list. */
const values = new SharedAnswer(({ name, query, field }: Asked) => {
  const { selector, ...options } = query;
  const found = getCollection(name).find(selector, { ...options, fields: { [field]: 1 } });
  return textsIn(found.documents(), field);
});

/** An answer that may leave the server. */
export class Found {
  constructor(readonly parts: readonly Part[]) {}

  /** The distinct texts in a field, by which other documents are found. */
  values(field = "_id"): string[] {
    const found = this.parts.flatMap(({ cursor: { table, query } }) =>
      values.of({ name: table.name, query: omit(query, "fields"), field }),
    );
    return this.parts.length === 1 ? found : [...new Set(found)].toSorted();
  }

  /** Of an answer that is one list. */
  count(): number {
    return this.parts.reduce(
      (sum, { cursor }) => sum + counts.of({ name: cursor.table.name, selector: cursor.query.selector }),
      0,
    );
  }

  /** What a publication returns. The browser keeps the documents of a search apart, under another name. */
  published(collectionName?: string): PublishedCursor[] {
    return this.parts.map((part) => ({ ...part, collectionName }));
  }
}

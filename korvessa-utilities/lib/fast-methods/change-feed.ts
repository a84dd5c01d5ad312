import type { Collection, WriteOptions } from "korvessa-platform/collection/collection";
import type { UpdateResult } from "korvessa-platform/collection/table";
import { atomic } from "korvessa-platform/collection/tables";
import { chooseFields } from "korvessa-platform/documents/fields";
import type { Document, FieldChoice, Selector } from "korvessa-platform/documents/types";
import { type Fields, stringify } from "korvessa-platform/ejson";
import { isServer } from "korvessa-platform/environment";
import { publishEvent } from "korvessa-platform/publications/channel";
import { shouldPushToRedis } from "korvessa-utilities/common/should-push-to-redis";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CHANGES_NAMESPACE } from "korvessa-utilities/lib/fast-methods/helpers";

/** "i" for an insert, "u" for an update, "r" for a removal; `n` and `c` name the collection. */
type ChangeEvent = Readonly<{ n: string; c: string }> &
  Readonly<{ e: "i" | "u"; doc: string; cleared?: readonly string[] } | { e: "r"; docId: string }>;

/** What every screen reads and seldom changes. No other collection tells its changes this way. */
const TOLD: readonly string[] = [
  COLLECTIONS_NAMES.ACCOUNTS,
  COLLECTIONS_NAMES.IMAGES,
  COLLECTIONS_NAMES.NAV_LINKS,
  COLLECTIONS_NAMES.COMMUNITIES,
  COLLECTIONS_NAMES.FILTERS,
  COLLECTIONS_NAMES.MEETINGS_ROLES,
  COLLECTIONS_NAMES.NATIVE_APPS_BUILD_METADATA,
  COLLECTIONS_NAMES.PAGE_ROUTES,
  COLLECTIONS_NAMES.PAGES,
  COLLECTIONS_NAMES.PERMISSIONS,
  COLLECTIONS_NAMES.PERMISSIONS_ROLES,
  COLLECTIONS_NAMES.SITES,
  COLLECTIONS_NAMES.STYLE_SETTINGS,
  COLLECTIONS_NAMES.WIDGET_CONFIGS,
];

const NO_NAMESPACE = "noNamespace";

/** A collection that wants its changes told says so, and what of a document anybody may see. */
type Telling = Readonly<{
  shouldEmitEvents?: boolean;
  emitEventAs?: string;
  eventFieldsOf?(document: Document): FieldChoice | undefined;
  getNamespace?(document: Readonly<Fields>): string;
}>;

/** The name under which a collection's events go out; nothing when it has none. */
function eventName({ _name, shouldEmitEvents, emitEventAs }: Collection & Telling): string | undefined {
  if (!isServer || !shouldEmitEvents || _name === null) return undefined;
  return [_name, emitEventAs].some((name) => name !== undefined && TOLD.includes(name))
    ? (emitEventAs ?? _name)
    : undefined;
}

/** A community's own document belongs to its community as well. */
function namespaceOf(collection: Collection & Telling, document: Document): string {
  if (collection._name === COLLECTIONS_NAMES.COMMUNITIES) return document._id;
  return collection.getNamespace?.(document) ?? NO_NAMESPACE;
}

/** Whether a write is told. Its options may hold `pushToRedis`. */
const isTold = ({ pushToRedis }: WriteOptions, isInsertOrRemove: boolean): boolean =>
  shouldPushToRedis({ options: { pushToRedis }, isInsertOrRemove });

/** A client sets the fields that it gets, so those that are gone are named. */
function tell(
  collection: Collection & Telling,
  kind: "i" | "u",
  name: string,
  document: Document,
  before?: Document,
): void {
  const eventFields = collection.eventFieldsOf?.(document);
  if (!eventFields) return;
  const visible = chooseFields(document, eventFields);
  const cleared = Object.keys(before ? chooseFields(before, eventFields) : {}).filter(
    (field) => !(field in visible),
  );
  const doc = stringify({ ...visible, _id: document._id });
  const event: ChangeEvent = { e: kind, n: name, c: name, doc, ...(cleared.length > 0 && { cleared }) };
  publishEvent(CHANGES_NAMESPACE(namespaceOf(collection, document)), event);
}

/**
 * Tells the clients of a community what a write changes in the collections that every screen reads. An event goes
 * out with the transaction that makes the change, and holds only what any visitor may see.
 */
export const changeFeed = {
  insert(collection: Collection, options: WriteOptions, write: () => string): string {
    const name = eventName(collection);
    if (!name || !isTold(options, true)) return write();
    return atomic(() => {
      const id = write();
      for (const stored of collection.table.find({ selector: { _id: id } }))
        tell(collection, "i", name, stored);
      return id;
    });
  },

  /** The documents are noted before: an update may take one out of its own selector, as a soft removal does. */
  update(
    collection: Collection,
    selector: Selector,
    options: WriteOptions,
    write: () => UpdateResult,
  ): UpdateResult {
    const name = eventName(collection);
    if (!name || !isTold(options, false)) return write();
    return atomic(() => {
      const found = collection.table.find({ selector, limit: options.multi ? 0 : 1 });
      const before = new Map(found.map((document) => [document._id, document]));
      const result = write();
      const ids = [...before.keys(), ...(result.insertedId === undefined ? [] : [result.insertedId])];
      for (const stored of collection.table.find({ selector: { _id: { $in: ids } } }))
        tell(collection, "u", name, stored, before.get(stored._id));
      return result;
    });
  },

  remove(collection: Collection, selector: Selector, options: WriteOptions, write: () => number): number {
    const name = eventName(collection);
    if (!name || !isTold(options, true)) return write();
    return atomic(() => {
      for (const document of collection.table.find({ selector })) {
        const event: ChangeEvent = { docId: document._id, e: "r", n: name, c: name };
        publishEvent(CHANGES_NAMESPACE(namespaceOf(collection, document)), event);
      }
      return write();
    });
  },
};

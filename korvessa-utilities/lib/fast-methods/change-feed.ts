import type { Collection, NewDocument, WriteOptions } from "korvessa-platform/collection/collection";
import type { UpdateResult } from "korvessa-platform/collection/table";
import { atomic } from "korvessa-platform/collection/tables";
import { chooseFields } from "korvessa-platform/documents/fields";
import type { Document, FieldChoice, Modifier, Selector } from "korvessa-platform/documents/types";
import { type Fields, stringify } from "korvessa-platform/ejson";
import { isServer } from "korvessa-platform/environment";
import { publishEvent } from "korvessa-platform/publications/channel";
import { shouldPushToRedis } from "korvessa-utilities/common/should-push-to-redis";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CHANGES_NAMESPACE } from "korvessa-utilities/lib/fast-methods/helpers";

/** "i" for an insert, "u" for an update, "r" for a removal; `n` and `c` name the collection. */
export type ChangeEvent = Readonly<{ n: string; c: string }> &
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
  eventFields?: FieldChoice | undefined;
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

type AnyCollection = new (...given: any[]) => Collection;

/**
 * Tells the clients of a community what changes in the collections that every screen reads. An event goes out with
 * the transaction that made the change, and holds only what any visitor may see.
 */
export const changeFeed = <Base extends AnyCollection>(base: Base) =>
  class ChangeFeed extends base {
    /** A client sets the fields that it gets, so those that are gone are named. */
    #tell(kind: "i" | "u", name: string, document: Document, before?: Document): void {
      const { eventFields }: Collection & Telling = this;
      if (!eventFields) return;
      const visible = chooseFields(document, eventFields);
      const cleared = Object.keys(before ? chooseFields(before, eventFields) : {}).filter(
        (field) => !(field in visible),
      );
      const doc = stringify({ ...visible, _id: document._id });
      const event: ChangeEvent = { e: kind, n: name, c: name, doc, ...(cleared.length > 0 && { cleared }) };
      publishEvent(CHANGES_NAMESPACE(namespaceOf(this, document)), event);
    }

    protected override add(document: NewDocument, options: WriteOptions): string {
      const name = eventName(this);
      if (!name || !isTold(options, true)) return super.add(document, options);
      return atomic(() => {
        const id = super.add(document, options);
        for (const stored of this.table.find({ selector: { _id: id } })) this.#tell("i", name, stored);
        return id;
      });
    }

    /** The documents are noted before: an update may take one out of its own selector, as a soft removal does. */
    protected override write(selector: Selector, modifier: Modifier, options: WriteOptions): UpdateResult {
      const name = eventName(this);
      if (!name || !isTold(options, false)) return super.write(selector, modifier, options);
      return atomic(() => {
        const found = this.table.find({ selector, limit: options.multi ? 0 : 1 });
        const before = new Map(found.map((document) => [document._id, document]));
        const result = super.write(selector, modifier, options);
        const ids = [...before.keys(), ...(result.insertedId === undefined ? [] : [result.insertedId])];
        for (const stored of this.table.find({ selector: { _id: { $in: ids } } }))
          this.#tell("u", name, stored, before.get(stored._id));
        return result;
      });
    }

    protected override erase(selector: Selector, options: WriteOptions): number {
      const name = eventName(this);
      if (!name || !isTold(options, true)) return super.erase(selector, options);
      return atomic(() => {
        for (const document of this.table.find({ selector })) {
          const event: ChangeEvent = { docId: document._id, e: "r", n: name, c: name };
          publishEvent(CHANGES_NAMESPACE(namespaceOf(this, document)), event);
        }
        return super.erase(selector, options);
      });
    }
  };

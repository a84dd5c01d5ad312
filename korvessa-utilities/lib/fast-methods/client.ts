import { defaultConnection } from "korvessa-platform/client/default";
import type { SubscriptionHandle } from "korvessa-platform/client/subscriptions";
import type { Collection } from "korvessa-platform/collection/collection";
import { findCollection } from "korvessa-platform/collection/registry";
import { type Fields, fromJson, isFields, parse } from "korvessa-platform/ejson";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { ReactiveVariable } from "korvessa-platform/reactivity/variable";
import { textsIn } from "korvessa-utilities/common/operation";
import { CHANGES_METHOD_NAME } from "korvessa-utilities/lib/fast-methods/helpers";
import { keepPreloaded } from "korvessa-utilities/lib/fast-methods/preloaded";

declare global {
  /** What the page has brought with it, as extended JSON. */
  var korvessaPreloaded: unknown;
}

/** How documents get into the browser's copy of a collection past subscriptions. */
type Settable = Collection & {
  resolveFieldsAndSet(id: string, fields: Readonly<Fields>, cleared?: readonly string[]): void;
  invalidate(): void;
};

const isSettable = (collection: Collection | undefined): collection is Settable =>
  collection !== undefined && "resolveFieldsAndSet" in collection && "invalidate" in collection;

/** The documents that events have brought or changed. */
const told = new Map<Collection, Set<string>>();

function note(collection: Collection, id: string): void {
  const ids = told.get(collection);
  if (ids) ids.add(id);
  else told.set(collection, new Set([id]));
}

/**
 * What happened without a connection is not told any more. So the documents of earlier events count as those of the
 * lost connection: only what the new one brings again stays.
 */
function letGoOfTold(): void {
  for (const [{ table }, ids] of told)
    table.update({ _id: { $in: [...ids] } }, { $unset: { __noReset: "" } }, { multi: true });
  told.clear();
}

/** Applies what the change feed says to the browser's copy. Events of collections that are not here are passed by. */
export function applyChange(event: unknown): void {
  if (!isFields(event) || typeof event["n"] !== "string") return;
  const collection = findCollection(event["n"]);
  if (!isSettable(collection)) return;
  const { e: kind, docId, doc, cleared } = event;
  if (kind === "r") {
    if (typeof docId === "string") collection.table.remove({ _id: docId });
    collection.invalidate();
    return;
  }
  const document = typeof doc === "string" ? parse(doc) : doc;
  if (!isFields(document) || typeof document["_id"] !== "string") return;
  collection.resolveFieldsAndSet(document["_id"], { ...document, __noReset: true }, textsIn(cleared));
  note(collection, document["_id"]);
}

export type ListenOptions = Readonly<{ namespace: string; methodName?: string }>;

/** Every listening handle made so far. */
const handlers: SubscriptionHandle[] = [];

let isFollowing = false;

/** Follows what changes in a community. Whoever leaves it stops what this answers. */
export function startListeningToChanges({
  namespace,
  methodName = CHANGES_METHOD_NAME,
}: ListenOptions): SubscriptionHandle {
  if (!isFollowing) defaultConnection().onReconnect(letGoOfTold);
  isFollowing = true;
  const handle = nonreactive(() =>
    defaultConnection().subscribe(methodName, { namespace }, { onEvent: applyChange }),
  );
  handlers.push(handle);
  return handle;
}

const isReady = new ReactiveVariable(false);

/** The client's end of the change feed. */
export const FastMethods = {
  isReady,
  /** Whether the page's own documents are in their collections. A reactive source. */
  ready: (): boolean => isReady.get(),
  handlers,
  initiallyLoggedIn: false,
  startListeningToChanges,
};

/** Takes up what the page has brought. The start-up calls it when the collections are there. */
export function fillClientCache(): void {
  keepPreloaded(fromJson(globalThis.korvessaPreloaded ?? {}));
  globalThis.korvessaPreloaded = undefined;
  isReady.set(true);
}

import { userId } from "korvessa-platform/accounts/current-user";
import { callServerAsync } from "korvessa-platform/client/default";
import { parse } from "korvessa-platform/ejson";
import { Invocation, runFor } from "korvessa-platform/methods/invocation";
import { findMethod } from "korvessa-platform/methods/registry";
import { seedOfCall } from "korvessa-platform/methods/seeded-ids";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { _console } from "korvessa-utilities/common/console";
import type { StoredCall } from "korvessa-utilities/lib/ddp/methods-store";
import { tellShown } from "korvessa-utilities/lib/ddp/offline-calls";

export type QueuedCall = StoredCall & Readonly<{ key: string }>;

/** The calls that the signed-in user has made without a connection, the oldest first. */
export async function queuedCalls(): Promise<QueuedCall[]> {
  const calls: QueuedCall[] = [];
  const user = nonreactive(userId);
  await globalThis.methodsStore?.iterate((call, key) => {
    if (call.userId === user) calls.push({ ...call, key });
  });
  return calls.toSorted((one, other) => one.methodDate - other.methodDate);
}

/** Has the queued calls made before whatever is called next, as a sign-out: after it nobody can make them. */
export async function sendQueuedCalls(): Promise<void> {
  for (const { key, methodName, terms } of await queuedCalls())
    callServerAsync(methodName, [parse(terms)], { key }).then(
      () => globalThis.methodsStore?.removeItem(key),
      // It stays on the device, and its user hears why when they are back.
      (error: unknown) => _console.warn(`${methodName} waits for the next sign-in`, error),
    );
}

let loadMethods: () => Promise<unknown> = async () => undefined;

/** Says where the code of all methods comes from: a page loads each with the screen that calls it. */
export function loadMethodsBy(load: () => Promise<unknown>): void {
  loadMethods = load;
}

/**
 * Shows on the page's own documents what queued calls will change, as when they were made. Those made since the page
 * counts as offline have shown it already.
 */
export async function showQueuedCalls(madeBefore: number): Promise<void> {
  const calls = await queuedCalls();
  if (calls.length > 0) await loadMethods();
  for (const { methodName, terms, methodDate, userId: caller, key } of calls) {
    const method = findMethod(methodName);
    if (!method || methodDate >= madeBefore) continue;
    const invocation = new Invocation({
      userId: caller,
      connection: null,
      isSimulation: true,
      randomSeed: seedOfCall(methodName, key),
      setUserId: () => {},
      unblock: () => {},
    });
    try {
      tellShown(
        key,
        nonreactive(() => runFor(invocation, () => method.call(invocation, parse(terms)))),
      );
    } catch (error) {
      // The server decides later whether it can be done.
      _console.warn(`What ${methodName} changes cannot be shown yet`, error);
    }
  }
}

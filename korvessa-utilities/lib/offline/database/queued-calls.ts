import { userId } from "korvessa-platform/accounts/current-user";
import { callServerAsync } from "korvessa-platform/client/default";
import { isFields, parse } from "korvessa-platform/ejson";
import { Invocation, runFor } from "korvessa-platform/methods/invocation";
import { findMethod } from "korvessa-platform/methods/registry";
import { seedOfCall } from "korvessa-platform/methods/seeded-ids";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { _console } from "korvessa-utilities/common/console";
import type { StoredCall } from "korvessa-utilities/lib/ddp/methods-store";
import { isShownHere, leaveLine, tellShown } from "korvessa-utilities/lib/ddp/offline-calls";

export type QueuedCall = StoredCall & Readonly<{ key: string }>;

/** What the device has of the signed-in user, the oldest first. */
async function ownCalls(): Promise<QueuedCall[]> {
  const calls: QueuedCall[] = [];
  const user = nonreactive(userId);
  await globalThis.methodsStore?.iterate((call, key) => {
    if (call.userId === user) calls.push({ ...call, key });
  });
  return calls.toSorted((one, other) => one.methodDate - other.methodDate);
}

/** The calls that the signed-in user has made without a connection, the oldest first. */
export const queuedCalls = async (): Promise<QueuedCall[]> =>
  (await ownCalls()).filter(({ refusal }) => !refusal);

/** The code of what has come out differently: its user waits for a seat, as they may have wanted. */
export const WAIT_LISTED = "wait-listed";

export type RefusedCall = QueuedCall & Required<Pick<QueuedCall, "refusal">>;

/** What the server does not carry out of it, until its user has read that. */
export const refusedCalls = async (): Promise<RefusedCall[]> =>
  (await ownCalls()).filter((call): call is RefusedCall => call.refusal !== undefined);

/** These methods take `madeAgo`, in milliseconds: they note when something was done, not when it has arrived. */
const TIMED: ReadonlySet<string> = new Set(["scanner#scan"]);

/** The method's argument. A device tells how long ago it was, since its clock may be wrong. */
export function termsOf({ methodName, terms, methodDate }: StoredCall): unknown {
  const given = parse(terms);
  if (!TIMED.has(methodName) || !isFields(given)) return given;
  return { ...given, madeAgo: Math.max(0, Date.now() - methodDate) };
}

/**
 * Has the queued calls made before whatever is called next, as a sign-out: after it nobody can make them. Answers how many
 * there are.
 */
export async function sendQueuedCalls(): Promise<number> {
  const calls = await queuedCalls();
  for (const { key, ...call } of calls)
    callServerAsync(call.methodName, [termsOf(call)], { key }).then(
      () => {
        leaveLine(key);
        return globalThis.methodsStore?.removeItem(key);
      },
      // It stays on the device, and its user hears why when they are back.
      (error: unknown) => _console.warn(`${call.methodName} waits for the next sign-in`, error),
    );
  return calls.length;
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
    if (!method || methodDate >= madeBefore || isShownHere(key)) continue;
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

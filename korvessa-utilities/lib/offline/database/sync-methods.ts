import { userId } from "korvessa-platform/accounts/current-user";
import { INVOCATION_FAILED } from "korvessa-platform/client/calls";
import { callServerAsync, defaultConnection } from "korvessa-platform/client/default";
import { parse } from "korvessa-platform/ejson";
import { type Computation, autorun, nonreactive } from "korvessa-platform/reactivity/computation";
import { _console } from "korvessa-utilities/common/console";
import { logOffline } from "korvessa-utilities/common/logs/offline";
import { memberOf } from "korvessa-utilities/common/operation";
import { followAwaitedCalls, tellAnswer } from "korvessa-utilities/lib/ddp/offline-calls";
import type { FetchSyncManager } from "korvessa-utilities/lib/offline/database/fetch-sync-manager";
import { type QueuedCall, queuedCalls } from "korvessa-utilities/lib/offline/database/queued-calls";
import { isOnline } from "korvessa-utilities/lib/offline/offline";

type Options = Readonly<{
  /** Brings what the calls have changed back to the device. */
  syncFetch: Pick<FetchSyncManager, "sync">;
  /** Hears of a call that the server has refused after its user had seen it done, unless its caller tells them. */
  onRefused?: ((methodName: string, error: unknown) => void) | undefined;
}>;

/**
 * Makes the calls again that were made without a connection: each time that there is one, in their order, and only
 * those of the user who is signed in. The key of each lets the server know a repeat.
 */
export class SyncMethods {
  readonly #options: Options;
  #computation: Computation | undefined;
  #running: Promise<void> | undefined;

  constructor(options: Options) {
    this.#options = options;
  }

  start(): void {
    this.stop();
    this.#computation = nonreactive(() =>
      autorun(() => {
        userId();
        followAwaitedCalls();
        // As long as the screens read the device's documents, they show there what these calls do.
        const isOverConnection = isOnline({ reactive: true, callerName: "syncMethods" });
        if (isOverConnection && defaultConnection().status().connected) nonreactive(() => this.#run());
      }),
    );
  }

  stop(): void {
    this.#computation?.stop();
  }

  #run(): void {
    // A run that the last connection has left behind ends with its next call.
    this.#running = (this.#running ?? Promise.resolve())
      .then(() => this.#makeAll())
      .catch((error: unknown) => _console.error("Offline calls could not be made", error));
  }

  async #makeAll(): Promise<void> {
    const calls = await queuedCalls();
    if (calls.length === 0 || this.#computation?.stopped) return;
    logOffline("Making the calls that were made offline", calls);
    // None waits for the one before: what is done from now on would overtake it, and an old text replace a new one.
    const made = await Promise.all(calls.map((call) => this.#make(call)));
    if (made.every(Boolean)) await this.#options.syncFetch.sync();
  }

  /** Answers false when the call has to wait for the next connection, or until its user is back. */
  async #make({ key, methodName, terms, userId: caller }: QueuedCall): Promise<boolean> {
    try {
      tellAnswer(key, undefined, await callServerAsync(methodName, [parse(terms)], { key, noRetry: true }));
    } catch (error) {
      const isForLater = memberOf(error, "error") === INVOCATION_FAILED || nonreactive(userId) !== caller;
      if (isForLater) return false;
      const isTold = tellAnswer(key, error);
      if (!isTold) this.#options.onRefused?.(methodName, error);
    }
    await globalThis.methodsStore?.removeItem(key);
    return true;
  }
}

import { userId } from "korvessa-platform/accounts/current-user";
import { INVOCATION_FAILED } from "korvessa-platform/client/calls";
import { callServerAsync, defaultConnection } from "korvessa-platform/client/default";
import { MethodError } from "korvessa-platform/errors";
import { isServersFault } from "korvessa-platform/methods/caller-error";
import { type Computation, autorun, nonreactive } from "korvessa-platform/reactivity/computation";
import { _console } from "korvessa-utilities/common/console";
import { logOffline } from "korvessa-utilities/common/logs/offline";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import {
  followAwaitedCalls,
  isRepeatedHere,
  leaveLine,
  standInLine,
  tellAnswer,
} from "korvessa-utilities/lib/ddp/offline-calls";
import type { FetchSyncManager } from "korvessa-utilities/lib/offline/database/fetch-sync-manager";
import { type QueuedCall, queuedCalls, termsOf } from "korvessa-utilities/lib/offline/database/queued-calls";
import { isOnline } from "korvessa-utilities/lib/offline/offline";

type Options = Readonly<{
  /** Brings what the calls have changed back to the device. */
  syncFetch: Pick<FetchSyncManager, "sync">;
  /** Hears that the device has a call which the server does not carry out, though its user had seen it done. */
  onRefused?: (() => void) | undefined;
}>;

/** After a fault of its own the server is asked again after this time, and then after twice as long each time. */
const FIRST_WAIT = 10_000;
const LONGEST_WAIT = 15 * 60_000;

/** So often a call that the server cannot carry out keeps those behind it waiting. */
const HOLDS_UP = 3;

const GIVES_UP_AFTER = 24 * 60 * 60_000;

/** "later" is for the next connection, or until its user is back; "failed" when the server has a fault of its own. */
type Outcome = "made" | "later" | "failed";

/**
 * Makes the calls again that were made without a connection: each time that there is one, in their order, and only
 * those of the user who is signed in. The key of each lets the server know a repeat.
 */
export class SyncMethods {
  readonly #options: Options;
  #computation: Computation | undefined;
  #running: Promise<void> | undefined;
  #wait = FIRST_WAIT;
  #timer: ReturnType<typeof setTimeout> | undefined;
  readonly #failures = new Map<string, number>();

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
    clearTimeout(this.#timer);
    this.#computation?.stop();
  }

  #run(): void {
    // A run that the last connection has left behind ends with its next call.
    this.#running = (this.#running ?? Promise.resolve())
      .then(() => this.#makeAll())
      .catch((error: unknown) => _console.error("Offline calls could not be made", error));
  }

  async #makeAll(): Promise<void> {
    clearTimeout(this.#timer);
    const calls = (await queuedCalls()).filter(({ key }) => !isRepeatedHere(key));
    const [first, ...others] = calls;
    if (!first || this.#computation?.stopped) return;
    logOffline("Making the calls that were made offline", calls);
    for (const { key, userId: caller } of calls) if (!this.#isPassed(key)) standInLine(key, caller, false);
    const make = (call: QueuedCall): Promise<Outcome> => this.#make(call);
    // A server in trouble gets one call. Otherwise none waits for the one before: what is done from now on would overtake
    // it, and an old text replace a new one.
    const isInTrouble = first.failingSince !== undefined;
    const made = isInTrouble ? [await make(first)] : await Promise.all(calls.map(make));
    if (isInTrouble && (made[0] === "made" || this.#isPassed(first.key)))
      made.push(...(await Promise.all(others.map(make))));
    if (made.every((outcome) => outcome === "made")) {
      this.#wait = FIRST_WAIT;
      await this.#options.syncFetch.sync();
    }
    if (made.includes("failed")) this.#tryLater();
  }

  /** Whether the calls behind this one no longer wait for it. */
  readonly #isPassed = (key: string): boolean => (this.#failures.get(key) ?? 0) >= HOLDS_UP;

  #tryLater(): void {
    const isConnected = nonreactive(() => defaultConnection().status().connected);
    if (this.#computation?.stopped || !isConnected) return;
    this.#timer = setTimeout(() => this.#run(), this.#wait);
    this.#wait = Math.min(2 * this.#wait, LONGEST_WAIT);
  }

  async #make(call: QueuedCall): Promise<Outcome> {
    const { key, methodName, userId: caller } = call;
    if (!this.#isPassed(key)) standInLine(key, caller, true);
    try {
      tellAnswer(key, undefined, await callServerAsync(methodName, [termsOf(call)], { key, noRetry: true }));
    } catch (error) {
      const isForLater = memberOf(error, "error") === INVOCATION_FAILED || nonreactive(userId) !== caller;
      if (isForLater) {
        if (!this.#isPassed(key)) standInLine(key, caller, false);
        return "later";
      }
      if (error instanceof MethodError && isServersFault(error) && (await this.#hasTime(call)))
        return "failed";
      leaveLine(key);
      if (!tellAnswer(key, error) && !call.isUnnoticed) {
        await this.#refuse(call, error);
        return "made";
      }
    }
    leaveLine(key);
    await globalThis.methodsStore?.removeItem(key);
    return "made";
  }

  /** Notes a fault of the server. Answers false when it has gone on for too long. */
  async #hasTime({ key, ...call }: QueuedCall): Promise<boolean> {
    const { failingSince = Date.now() } = call;
    if (Date.now() - failingSince > GIVES_UP_AFTER) return false;
    this.#failures.set(key, (this.#failures.get(key) ?? 0) + 1);
    if (this.#isPassed(key)) leaveLine(key);
    else standInLine(key, call.userId, false);
    if (call.failingSince === undefined)
      await globalThis.methodsStore?.setItem(key, { ...call, failingSince });
    return true;
  }

  /** It stays on the device for its user to read. */
  async #refuse({ key, ...call }: QueuedCall, error: unknown): Promise<void> {
    const refusal = {
      error: textOf(error, "error"),
      reason: textOf(error, "reason"),
      personFullName: textOf(memberOf(error, "details"), "personFullName"),
    };
    await globalThis.methodsStore?.setItem(key, { ...call, refusal });
    this.#options.onRefused?.();
  }
}

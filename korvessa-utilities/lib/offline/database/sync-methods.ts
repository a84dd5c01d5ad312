import { userId } from "korvessa-platform/accounts/current-user";
import { INVOCATION_FAILED } from "korvessa-platform/client/calls";
import { callServerAsync, defaultConnection } from "korvessa-platform/client/default";
import { parse } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import { isServersFault, TRY_LATER } from "korvessa-platform/methods/caller-error";
import { type Computation, autorun, nonreactive } from "korvessa-platform/reactivity/computation";
import { _console } from "korvessa-utilities/common/console";
import { logOffline } from "korvessa-utilities/common/logs/offline";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import {
  followAwaitedCalls,
  isOnConnection,
  leaveLine,
  standInLine,
  tellAnswer,
} from "korvessa-utilities/lib/ddp/offline-calls";
import { holdsUp, isAboutLead, isOfBadges, lineOf } from "korvessa-utilities/lib/ddp/methods-store";
import type { FetchSyncManager } from "korvessa-utilities/lib/offline/database/fetch-sync-manager";
import {
  type QueuedCall,
  queuedCalls,
  termsOf,
  WAIT_LISTED,
} from "korvessa-utilities/lib/offline/database/queued-calls";
import { isOnline } from "korvessa-utilities/lib/offline/offline";

const ON_WAIT_LIST = "This meeting is full. You have been added to the wait list.";

type Options = Readonly<{
  /** Brings what the calls have changed back to the device. */
  syncFetch: Pick<FetchSyncManager, "sync">;
  /** Makes the calls about badges; else all others. Neither wait for the other ones. */
  forBadges?: boolean;
  /** Hears that the device has a call which the server does not carry out, though its user had seen it done. */
  onRefused?: (() => void) | undefined;
}>;

/** After a fault of its own the server is asked again after this time, and then after twice as long each time. */
const FIRST_WAIT = 10_000;
const LONGEST_WAIT = 15 * 60_000;

/** The user hears of it a day after the first fault, and not before the server was asked again for so long. */
const GIVES_UP_AFTER = 24 * 60 * 60_000;
const ASKS_FOR = 60 * 60_000;

/**
 * "later" is for the next connection, or until its user is back; "failed" when the server has a fault of its own, and
 * "passed" when those behind the call no longer wait for it. "turnedAway" is beyond a limit, and none of the server's faults.
 */
type Outcome = "made" | "later" | "failed" | "passed" | "turnedAway";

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

  /** Takes for how long the server was left alone after a fault. */
  #run(waited = 0): void {
    // A run that the last connection has left behind ends with its next call.
    this.#running = (this.#running ?? Promise.resolve())
      .then(() => this.#makeAll(waited))
      .catch((error: unknown) => _console.error("Offline calls could not be made", error));
  }

  async #makeAll(waited: number): Promise<void> {
    clearTimeout(this.#timer);
    const { forBadges = false, syncFetch } = this.#options;
    const calls = (await queuedCalls()).filter(
      ({ key, methodName, terms }) =>
        !isOnConnection(key) && isOfBadges(methodName, parse(terms)) === forBadges,
    );
    if (calls.length === 0 || this.#computation?.stopped) return;
    logOffline("Making the calls that were made offline", calls);
    for (const call of calls)
      if (holdsUp(call)) standInLine(call.key, lineOf(call.userId, call.methodName, parse(call.terms)));
    const outcomes = new Set<Outcome>();
    for (const call of calls) {
      // A lead may come with a scan that was turned away. Else each waits for the one before: only then does it not overtake
      // one that fails.
      const isTooEarly = outcomes.has("turnedAway") && isAboutLead(call.methodName);
      const outcome = await (isTooEarly ? this.#turnAway(call) : this.#make(call, waited));
      if (outcome === "later") return;
      outcomes.add(outcome);
      if (outcome === "failed") break;
    }
    if (outcomes.has("failed") || outcomes.has("passed")) {
      this.#runIn(this.#wait, this.#wait);
      this.#wait = Math.min(2 * this.#wait, LONGEST_WAIT);
      return;
    }
    this.#wait = FIRST_WAIT;
    if (outcomes.has("turnedAway")) this.#runIn(LONGEST_WAIT);
    await syncFetch.sync();
  }

  #runIn(time: number, waited?: number): void {
    const isConnected = nonreactive(() => defaultConnection().status().connected);
    if (this.#computation?.stopped || !isConnected) return;
    this.#timer = setTimeout(() => this.#run(waited), time);
  }

  async #make(call: QueuedCall, waited: number): Promise<Outcome> {
    const { key, methodName, userId: caller } = call;
    let isTooLate = false;
    try {
      const answer = await callServerAsync(methodName, [termsOf(call)], { key, noRetry: true });
      // Somebody else has the last seat, and the page that would say so is gone.
      isTooLate = !tellAnswer(key, undefined, answer) && memberOf(answer, "isWaitListed") === true;
    } catch (error) {
      if (memberOf(error, "error") === INVOCATION_FAILED || nonreactive(userId) !== caller) return "later";
      if (memberOf(error, "error") === TRY_LATER) return this.#turnAway(call);
      const isFault = error instanceof MethodError && isServersFault(error);
      const outcome = isFault && (await this.#noteFault(call, waited));
      if (outcome) return outcome;
      leaveLine(key);
      if (!tellAnswer(key, error) && !call.isUnnoticed) {
        await this.#refuse(call, error);
        return "made";
      }
    }
    leaveLine(key);
    if (isTooLate) await this.#refuse(call, { error: WAIT_LISTED, reason: ON_WAIT_LIST });
    else await globalThis.methodsStore?.removeItem(key);
    return "made";
  }

  /** The server has a fault of its own. Answers nothing when it was asked for long enough. */
  async #noteFault({ key, ...call }: QueuedCall, waited: number): Promise<Outcome | undefined> {
    const { failingSince = Date.now(), failingFor = 0 } = call;
    const failing = { ...call, failingSince, failingFor: failingFor + waited };
    if (Date.now() - failingSince > GIVES_UP_AFTER && failing.failingFor > ASKS_FOR) return undefined;
    await globalThis.methodsStore?.setItem(key, failing);
    if (holdsUp(failing)) return "failed";
    leaveLine(key);
    return "passed";
  }

  /** It is tried again for as long as the limit lasts. */
  async #turnAway({ key, ...call }: QueuedCall): Promise<Outcome> {
    if (!call.isTurnedAway) await globalThis.methodsStore?.setItem(key, { ...call, isTurnedAway: true });
    leaveLine(key);
    return "turnedAway";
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

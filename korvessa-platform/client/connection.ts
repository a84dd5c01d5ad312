import { reportErrorsOf } from "korvessa-platform/client/callbacks";
import { Calls, notSentLater } from "korvessa-platform/client/calls";
import type { CallCallback, CallOptions } from "korvessa-platform/client/calls";
import { Link } from "korvessa-platform/client/link";
import type { ConnectionStatus } from "korvessa-platform/client/link";
import type { Replicas } from "korvessa-platform/client/replica";
import { ServerData } from "korvessa-platform/client/server-data";
import type { DataStep } from "korvessa-platform/client/server-data";
import type { ServerMessage } from "korvessa-platform/client/server-messages";
import { toSocketUrl } from "korvessa-platform/client/socket";
import { Subscriptions } from "korvessa-platform/client/subscriptions";
import type { SubscriptionHandle } from "korvessa-platform/client/subscriptions";
import { fromJson, toJson } from "korvessa-platform/ejson";
import { callHere } from "korvessa-platform/methods/call-here";
import { Invocation, currentInvocation, runFor } from "korvessa-platform/methods/invocation";
import { findMethod } from "korvessa-platform/methods/registry";
import { seedOfCall } from "korvessa-platform/methods/seeded-ids";
import { randomId } from "korvessa-platform/random";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { ReactiveVariable } from "korvessa-platform/reactivity/variable";

export type ConnectionOptions = Readonly<{
  /**
   * Where the documents of subscriptions go. With it, calls run here first. A connection without it, such as
   * one to another service, only calls.
   */
  replicas?: Replicas | undefined;
  /** The wait before an attempt to connect again, in milliseconds. */
  retryDelay?: ((retryCount: number) => number) | undefined;
}>;

/** Signs in on a new connection, before anything else is sent on it. */
export type Resume = (
  callFirst: (name: string, params: readonly unknown[]) => Promise<unknown>,
) => Promise<void>;

type Simulation = Readonly<{
  result?: unknown;
  error?: unknown;
  hasWritten: boolean;
  seed?: string | undefined;
}>;

type Step = DataStep | Readonly<{ msg: "then"; run: () => void }>;

/** Changes are gathered for this long, so that a thousand of them are drawn once. */
const GATHER_FOR = 5;

/** Counts as a long loss. A server that answers but cannot sign anybody in is in trouble: its clients come back slowly. */
const RETRIES_AFTER_FAILURE = 3;

/** Stands among the awaited subscriptions until these are known. */
const RESUMING = "resuming";

/** A publication that does not answer on a new connection holds back the data of all others no longer than this. */
const CATCHES_UP_WITHIN = 20_000;

/** What signing in again fails with when that connection is gone too. The next one tries again. */
class ConnectionLostError extends Error {
  override readonly name = "ConnectionLostError";

  constructor() {
    super("The connection was lost before the answer came");
  }
}

/** A client's connection to a server: calls, subscriptions and status, across losses of the websocket. */
export class ServerConnection {
  readonly #link: Link;
  readonly #data: ServerData | undefined;
  readonly #calls: Calls;
  readonly #subscriptions: Subscriptions;
  readonly #userId = new ReactiveVariable<string | null>(null);
  readonly #reconnectCallbacks = new Set<() => void>();
  #resume: Resume | undefined;
  /** Answers to calls that were sent past the queue, by id. */
  readonly #firstCalls = new Map<string, { resolve(result: unknown): void; reject(error: unknown): void }>();
  #callCount = 0;
  #connectionCount = 0;
  /** Whether subscriptions and calls may be sent: after signing in again. */
  #isOpen = false;
  #steps: Step[] = [];
  #gathering: ReturnType<typeof setTimeout> | undefined;
  /** The subscriptions that a new connection has still to answer. After a loss their documents wait for each other. */
  #awaited: Set<string> | undefined;
  readonly #isCaughtUp = new ReactiveVariable(false);
  #patience: ReturnType<typeof setTimeout> | undefined;
  /** Calls that ended with a lost connection. What they showed here stays until the new one's data is here. */
  #cutOff = new Set<string>();

  constructor(
    readonly url: string,
    readonly options: ConnectionOptions = {},
  ) {
    this.#data = options.replicas && new ServerData(options.replicas);
    this.#calls = new Calls((message) => this.#link.send(message));
    this.#subscriptions = new Subscriptions((message) => {
      if (this.#isOpen) this.#link.send(message);
    });
    const handlers = {
      connected: () => void this.#begin(),
      received: (message: ServerMessage) => this.#receive(message),
      lost: () => this.#lose(),
    };
    this.#link = new Link(toSocketUrl(url), handlers, options.retryDelay);
  }

  /** A reactive source. */
  status(): ConnectionStatus {
    return this.#link.status();
  }

  /** Whether the server cannot reach its data, and what was asked for has to wait. A reactive source. */
  waitsForData(): boolean {
    return this.#subscriptions.areLate.get();
  }

  /** Whether this connection has brought what was asked for before it was there. A reactive source. */
  isCaughtUp(): boolean {
    return this.#isCaughtUp.get();
  }

  /** Tries at once instead of waiting for the next attempt. */
  reconnect(): void {
    this.#link.reconnect();
  }

  /** For somebody who looks at the page again: whether the server is still there is known within seconds. */
  check(): void {
    this.#link.check();
  }

  /** Ends the connection until `reconnect` is called. */
  disconnect(): void {
    this.#link.disconnect();
  }

  /** For those who know that no answer will come: waits for none, and tries again after a while. */
  giveUp(): void {
    if (this.#link.isConnected) this.#link.retry(RETRIES_AFTER_FAILURE);
  }

  /** Ends the connection for good: what waits for an answer fails. */
  close(): void {
    this.disconnect();
    this.#calls.failAll();
  }

  /**
   * Passes what waits for an answer to a new connection, which can sign in as the present user whoever uses this one
   * next. Calls that must not be sent late fail.
   */
  passCallsOn(): ServerConnection {
    const next = new ServerConnection(this.url, { retryDelay: this.options.retryDelay });
    next.#callCount = this.#callCount;
    this.#cutOffAll(this.#calls.connectionIsBack());
    this.#cutOffAll(this.#calls.moveTo(next.#calls));
    return next;
  }

  /** Calls back each time the connection is there again. Answers the function that ends that. */
  onReconnect(callback: () => void): () => void {
    this.#reconnectCallbacks.add(callback);
    return () => this.#reconnectCallbacks.delete(callback);
  }

  /** Who is signed in on this connection. A reactive source. */
  userId(): string | null {
    return this.#userId.get();
  }

  setUserId(userId: string | null): void {
    this.#userId.set(userId);
  }

  /** Sets how to sign in again on each new connection. */
  resumeWith(resume: Resume): void {
    this.#resume = resume;
  }

  /**
   * Subscribes to a publication or a channel: `subscribe(name, ...arguments, { onReady, onStop, onEvent })`.
   * Inside a computation the subscription ends with it, unless the next run asks for the same again.
   */
  subscribe(name: string, ...args: readonly unknown[]): SubscriptionHandle {
    return this.#subscriptions.subscribe(name, args);
  }

  /**
   * Calls a method of the server. It runs here first when this side knows it, and what it writes is shown
   * until the server's data is here. The callback follows that data.
   */
  call(
    name: string,
    params: readonly unknown[],
    options: CallOptions = {},
    callback?: CallCallback,
  ): unknown {
    if (this.#data && currentInvocation()) return callWithin(name, params, callback);
    const id = String(++this.#callCount);
    const json = params.map(toJson);
    const simulation = this.#simulate(id, name, json, options);
    if (simulation.error !== undefined && options.throwSimulationErrors) {
      this.#addStep({ msg: "settled", call: id });
      if (!callback) throw simulation.error;
      reportErrorsOf(callback, simulation.error);
      return undefined;
    }
    if (options.isLeft && this.#link.isConnected) {
      this.#addStep({ msg: "settled", call: id });
      reportErrorsOf(callback, notSentLater());
      return options.returnSimulation ? simulation.result : undefined;
    }
    const key = options.key ?? (simulation.hasWritten && !options.noRetry ? randomId() : undefined);
    // With the id in front the server can also answer what it does not read to its end.
    const message = { msg: "method", id, method: name, params: json, randomSeed: simulation.seed, key };
    this.#calls.add(id, message, options, callback ?? reportFailure(name));
    this.#sendCalls();
    return options.returnSimulation ? simulation.result : undefined;
  }

  /** Calls a method and waits for the server's answer. */
  callAsync(name: string, params: readonly unknown[], options: CallOptions = {}): Promise<unknown> {
    return new Promise((resolve, reject) => {
      this.call(name, params, options, (error, result) =>
        error === undefined ? resolve(result) : reject(error),
      );
    });
  }

  #simulate(call: string, name: string, json: readonly unknown[], { key }: CallOptions): Simulation {
    const method = findMethod(name);
    if (!method || !this.#data) return { hasWritten: false };
    const invocation = new Invocation({
      userId: nonreactive(() => this.userId()),
      connection: null,
      isSimulation: true,
      randomSeed: key === undefined ? randomId() : seedOfCall(name, key),
      setUserId: () => {},
      unblock: () => {},
    });
    let outcome: { result?: unknown; error?: unknown } = {};
    const hasWritten = this.#data.simulate(call, () => {
      try {
        const result = nonreactive(() =>
          runFor(invocation, () => method.apply(invocation, json.map(fromJson))),
        );
        if (result instanceof Promise) result.catch(reportFailure(`${name}, simulated`));
        else outcome = { result };
      } catch (error) {
        // Unless the caller wants to know it at once, the server's answer tells what is wrong.
        outcome = { error };
      }
    });
    return {
      ...outcome,
      hasWritten,
      seed: invocation.documentIds?.isUsed ? invocation.randomSeed : undefined,
    };
  }

  async #begin(): Promise<void> {
    const connection = ++this.#connectionCount;
    const isReturn = connection > 1;
    if (!isReturn)
      for (const call of this.#calls.connectionIsThere()) this.#addStep({ msg: "settled", call });
    else {
      this.#cutOffAll(this.#calls.connectionIsBack());
      this.#awaited = new Set([RESUMING]);
    }
    try {
      await this.#resume?.((name, params) => this.#callFirst(name, params));
    } catch (error) {
      if (error instanceof ConnectionLostError) return;
      // Sent as a visitor's, the user's calls would be refused: better a little later than that.
      console.error("Signing in again has failed:", error);
      this.#link.retry(RETRIES_AFTER_FAILURE);
      return;
    }
    if (connection !== this.#connectionCount || !this.#link.isConnected) return;
    this.#isOpen = true;
    this.#awaited = this.#subscriptions.askForAll();
    this.#gather();
    this.#patience = setTimeout(() => this.#catchUp(), CATCHES_UP_WITHIN);
    this.#calls.sendWaiting();
    if (isReturn) for (const callback of this.#reconnectCallbacks) reportErrorsOf(callback);
  }

  /** Sends a call at once, while everything else waits. It fails when the connection is lost. */
  #callFirst(name: string, params: readonly unknown[]): Promise<unknown> {
    const id = String(++this.#callCount);
    this.#link.send({ msg: "method", method: name, params: params.map(toJson), id });
    return new Promise((resolve, reject) => this.#firstCalls.set(id, { resolve, reject }));
  }

  #lose(): void {
    this.#isOpen = false;
    this.#apply();
    this.#steps = [];
    this.#awaited = undefined;
    this.#isCaughtUp.set(false);
    clearTimeout(this.#patience);
    this.#cutOffAll(this.#calls.withoutData());
    this.#cutOffAll(this.#calls.connectionWasLost());
    const firstCalls = [...this.#firstCalls.values()];
    this.#firstCalls.clear();
    for (const call of firstCalls) call.reject(new ConnectionLostError());
  }

  #cutOffAll(calls: readonly string[]): void {
    for (const call of calls) this.#cutOff.add(call);
  }

  #receive(message: ServerMessage): void {
    switch (message.msg) {
      case "added":
      case "changed":
      case "removed":
        return this.#addStep(message);
      case "ready":
        for (const id of message.subs) {
          this.#awaited?.delete(id);
          this.#addStep({ msg: "then", run: () => this.#subscriptions.becameReady(id) });
        }
        return;
      case "nosub":
        this.#awaited?.delete(message.id);
        return this.#addStep({
          msg: "then",
          run: () => this.#subscriptions.ended(message.id, message.error),
        });
      case "event":
        return this.#subscriptions.happened(message.id, message.event);
      case "result":
        return this.#answer(message.id, message.error, message.result);
      case "updated":
        for (const call of message.methods) {
          this.#addStep({ msg: "settled", call });
          this.#addStep({ msg: "then", run: () => this.#calls.dataIsHere(call) });
        }
        return;
      case "error":
        console.error("The server cannot read what this client sent:", message.reason);
    }
  }

  #answer(id: string, error: unknown, result: unknown): void {
    const firstCall = this.#firstCalls.get(id);
    if (firstCall) {
      this.#firstCalls.delete(id);
      if (error === undefined) firstCall.resolve(result);
      else firstCall.reject(error);
      return;
    }
    this.#calls.answered(id, { error, result });
    this.#sendCalls();
  }

  #sendCalls(): void {
    if (this.#isOpen) this.#calls.sendWaiting();
  }

  #addStep(step: Step): void {
    this.#steps.push(step);
    this.#gather();
  }

  #gather(): void {
    this.#gathering ??= setTimeout(() => this.#apply(), GATHER_FOR);
  }

  #apply(): void {
    clearTimeout(this.#gathering);
    this.#gathering = undefined;
    if (!this.#awaited || this.#connectionCount === 1) this.#run((steps) => this.#data?.apply(steps));
    if (this.#awaited?.size === 0) this.#catchUp();
  }

  #catchUp(): void {
    this.#awaited = undefined;
    clearTimeout(this.#patience);
    if (this.#connectionCount > 1) this.#replace();
    this.#isCaughtUp.set(true);
  }

  /** Shows the new connection's documents instead of the lost one's, in one go. */
  #replace(): void {
    const cutOff = [...this.#cutOff];
    this.#cutOff.clear();
    this.#run((steps) => this.#data?.replaceAll(steps, cutOff));
    for (const call of cutOff) this.#calls.dataIsHere(call);
  }

  #run(write: (steps: readonly DataStep[]) => void): void {
    const steps = this.#steps;
    this.#steps = [];
    try {
      write(steps.filter((step) => step.msg !== "then"));
    } finally {
      for (const step of steps) if (step.msg === "then") step.run();
    }
  }
}

/** A simulated method only simulates what it calls, as far as this side can: the server makes these calls itself. */
function callWithin(name: string, params: readonly unknown[], callback: CallCallback | undefined): unknown {
  let result: unknown;
  try {
    result = findMethod(name) && callHere(name, params);
  } catch (error) {
    if (!callback) throw error;
    callback(error);
    return undefined;
  }
  callback?.(undefined, result);
  return result;
}

/** The callback of a call whose caller gave none: a failure is at least written down. */
const reportFailure =
  (name: string) =>
  (error: unknown): void => {
    if (error !== undefined) console.error(`The call "${name}" has failed:`, error);
  };

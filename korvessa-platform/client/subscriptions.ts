import { equals, toJson } from "korvessa-platform/ejson";
import { reportErrorsOf } from "korvessa-platform/client/callbacks";
import { retryDelay } from "korvessa-platform/client/link";
import { isStoreAway } from "korvessa-platform/methods/caller-error";
import { randomId } from "korvessa-platform/random";
import { afterFlush, currentComputation, nonreactive } from "korvessa-platform/reactivity/computation";
import type { Computation } from "korvessa-platform/reactivity/computation";
import { ReactiveVariable } from "korvessa-platform/reactivity/variable";

/** May stand after a subscription's arguments. */
export type SubscriptionCallbacks = Readonly<{
  onReady?: () => void;
  /** With the error when the server has ended the subscription or refused it. */
  onStop?: (error?: unknown) => void;
  /** Takes what a channel of events sends. */
  onEvent?: (event: unknown) => void;
}>;

export type SubscriptionHandle = Readonly<{
  subscriptionId: string;
  /** True once the first documents are all there. A reactive source. */
  ready(): boolean;
  stop(): void;
}>;

type Subscription = {
  readonly id: string;
  readonly name: string;
  readonly params: unknown;
  readonly ready: ReactiveVariable<boolean>;
  callbacks: SubscriptionCallbacks;
  /** The computation that asked for it runs again and has not asked for it yet. */
  isInQuestion: boolean;
  /** How often the server could not reach its data since the first documents were asked for. */
  failures: number;
};

const CALLBACKS = ["onReady", "onStop", "onEvent"];
const LOOK_AGAIN_AFTER = 50;

const isCallbacks = (value: unknown): value is SubscriptionCallbacks =>
  typeof value === "object" &&
  value !== null &&
  Object.entries(value).some(
    ([name, callback]) => CALLBACKS.includes(name) && typeof callback === "function",
  );

/** What this client has subscribed to. */
export class Subscriptions {
  readonly #all = new Map<string, Subscription>();
  /** Whether some have to wait because the server cannot reach its data. */
  readonly areLate = new ReactiveVariable(false);

  /** Sends when the connection is open; else the connection asks for everything once it is. */
  constructor(readonly send: (message: object) => void) {}

  subscribe(name: string, args: readonly unknown[]): SubscriptionHandle {
    const last = args.at(-1);
    const callbacks = isCallbacks(last) ? last : {};
    const params = toJson(isCallbacks(last) ? args.slice(0, -1) : args);
    const computation = currentComputation();
    const subscription =
      (computation && this.#takeUpAgain(name, params, callbacks)) ?? this.#start(name, params, callbacks);
    computation?.onInvalidate(() => {
      subscription.isInQuestion = true;
      afterFlush(() => this.#stopUnlessAskedFor(subscription, computation));
    });
    return {
      subscriptionId: subscription.id,
      ready: () => subscription.ready.get(),
      stop: () => this.#stop(subscription),
    };
  }

  #takeUpAgain(name: string, params: unknown, callbacks: SubscriptionCallbacks): Subscription | undefined {
    for (const subscription of this.#all.values()) {
      if (!subscription.isInQuestion || subscription.name !== name || !equals(subscription.params, params))
        continue;
      subscription.isInQuestion = false;
      subscription.callbacks = callbacks;
      if (nonreactive(() => subscription.ready.get())) reportErrorsOf(callbacks.onReady);
      return subscription;
    }
    return undefined;
  }

  #start(name: string, params: unknown, callbacks: SubscriptionCallbacks): Subscription {
    const subscription: Subscription = {
      id: randomId(),
      name,
      params,
      ready: new ReactiveVariable(false),
      callbacks,
      isInQuestion: false,
      failures: 0,
    };
    this.#all.set(subscription.id, subscription);
    this.#ask(subscription);
    return subscription;
  }

  #ask({ id, name, params }: Subscription): void {
    this.send({ msg: "sub", id, name, params });
  }

  #lookForLate(): void {
    this.areLate.set([...this.#all.values()].some(({ failures }) => failures > 0));
  }

  /** The screen goes on loading until the server has its data back. */
  #askLater(subscription: Subscription): void {
    subscription.ready.set(false);
    const delay = retryDelay(subscription.failures++);
    this.#lookForLate();
    setTimeout(() => {
      if (this.#all.has(subscription.id)) this.#ask(subscription);
    }, delay);
  }

  /** A computation may run again later than in the shared flush; until then nothing is decided. */
  #stopUnlessAskedFor(subscription: Subscription, computation: Computation): void {
    if (!subscription.isInQuestion) return;
    if (computation.stopped || !computation.invalidated) this.#stop(subscription);
    else setTimeout(() => this.#stopUnlessAskedFor(subscription, computation), LOOK_AGAIN_AFTER);
  }

  #stop(subscription: Subscription): void {
    if (!this.#all.delete(subscription.id)) return;
    if (subscription.failures > 0) this.#lookForLate();
    this.send({ msg: "unsub", id: subscription.id });
    reportErrorsOf(subscription.callbacks.onStop);
  }

  /** Asks a new connection for everything. Answers the ids. */
  askForAll(): Set<string> {
    for (const subscription of this.#all.values()) this.#ask(subscription);
    return new Set(this.#all.keys());
  }

  becameReady(id: string): void {
    const subscription = this.#all.get(id);
    if (!subscription || nonreactive(() => subscription.ready.get())) return;
    if (subscription.failures > 0) {
      subscription.failures = 0;
      this.#lookForLate();
    }
    subscription.ready.set(true);
    reportErrorsOf(subscription.callbacks.onReady);
  }

  ended(id: string, error: unknown): void {
    const subscription = this.#all.get(id);
    if (!subscription) return;
    if (isStoreAway(error)) return this.#askLater(subscription);
    this.#all.delete(id);
    if (subscription.failures > 0) this.#lookForLate();
    reportErrorsOf(subscription.callbacks.onStop, error);
  }

  happened(id: string, event: unknown): void {
    reportErrorsOf(this.#all.get(id)?.callbacks.onEvent, event);
  }
}

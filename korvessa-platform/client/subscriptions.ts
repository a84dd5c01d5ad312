import { equals, toJson } from "korvessa-platform/ejson";
import { reportErrorsOf } from "korvessa-platform/client/callbacks";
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
  /** The server could not reach its data when this was asked for: whether it waits to be asked for again. */
  late?: "waits" | "asked" | undefined;
};

const CALLBACKS = ["onReady", "onStop", "onEvent"];
const LOOK_AGAIN_AFTER = 50;

/** In milliseconds. Within this time a client asks again for one thing while the server cannot reach its data. */
const ASK_AGAIN_WITHIN = 4000;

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
  #asking: ReturnType<typeof setTimeout> | undefined;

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
    };
    this.#all.set(subscription.id, subscription);
    this.#ask(subscription);
    return subscription;
  }

  #ask({ id, name, params }: Subscription): void {
    this.send({ msg: "sub", id, name, params });
  }

  #lookForLate(): void {
    this.areLate.set([...this.#all.values()].some(({ late }) => late));
  }

  #askAgainFor(late: readonly Subscription[]): void {
    for (const subscription of late) {
      subscription.late = "asked";
      this.#ask(subscription);
    }
  }

  get #waiting(): Subscription[] {
    return [...this.#all.values()].filter(({ late }) => late === "waits");
  }

  /** The screen goes on loading until the server has its data back. One thing is asked for again, and then all others. */
  #askLater(subscription: Subscription): void {
    subscription.ready.set(false);
    subscription.late = "waits";
    this.#lookForLate();
    this.#askForNext();
  }

  #askForNext(): void {
    if (this.#asking !== undefined) return;
    this.#asking = setTimeout(() => {
      this.#asking = undefined;
      const [next, ...others] = this.#waiting;
      if (next) this.#askAgainFor([next]);
      if (others.length > 0) this.#askForNext();
    }, Math.random() * ASK_AGAIN_WITHIN);
  }

  /** A computation may run again later than in the shared flush; until then nothing is decided. */
  #stopUnlessAskedFor(subscription: Subscription, computation: Computation): void {
    if (!subscription.isInQuestion) return;
    if (computation.stopped || !computation.invalidated) this.#stop(subscription);
    else setTimeout(() => this.#stopUnlessAskedFor(subscription, computation), LOOK_AGAIN_AFTER);
  }

  #stop(subscription: Subscription): void {
    if (!this.#all.delete(subscription.id)) return;
    if (subscription.late) this.#lookForLate();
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
    if (subscription.late) {
      subscription.late = undefined;
      this.#lookForLate();
      this.#askAgainFor(this.#waiting);
    }
    subscription.ready.set(true);
    reportErrorsOf(subscription.callbacks.onReady);
  }

  ended(id: string, error: unknown): void {
    const subscription = this.#all.get(id);
    if (!subscription) return;
    if (isStoreAway(error)) return this.#askLater(subscription);
    this.#all.delete(id);
    if (subscription.late) this.#lookForLate();
    reportErrorsOf(subscription.callbacks.onStop, error);
  }

  happened(id: string, event: unknown): void {
    reportErrorsOf(this.#all.get(id)?.callbacks.onEvent, event);
  }
}

import type { SubscriptionCallbacks, SubscriptionHandle } from "korvessa-platform/client/subscriptions";
import { defaultConnection } from "korvessa-platform/client/default";
import { stringify } from "korvessa-platform/ejson";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { Kept, KeptCache, type KeepOptions } from "korvessa-utilities/lib/ddp/kept";

/** The publication's name, its parameters, what else was given, and last the callbacks. */
export type SubscriptionArguments = readonly [name: string, parameters: object, ...more: unknown[]];

const isCallbacks = (value: unknown): value is SubscriptionCallbacks =>
  typeof value === "object" && value !== null && "onStop" in value;

/** One subscription of the connection, shared by all who asked for the same. */
export class ManagedSubscription extends Kept {
  startedAt = new Date();
  sub: SubscriptionHandle;
  /** Stands in for the present one until that is ready. */
  #previous: SubscriptionHandle | undefined;
  readonly #callbacks = new Set<SubscriptionCallbacks>();

  constructor(
    hash: string,
    cache: KeptCache<Kept>,
    readonly args: SubscriptionArguments,
  ) {
    super(hash, cache);
    this.sub = this.#open(args.slice(1, -1));
  }

  get publicationName(): string {
    return this.args[0];
  }

  #open(parameters: readonly unknown[]): SubscriptionHandle {
    const onReady = (): void => {
      this.#previous?.stop();
      this.#previous = undefined;
    };
    const onStop = (error?: unknown): void => {
      // An earlier subscription is ended when a new one has taken its place.
      if (error === undefined && sub !== this.sub) return;
      this.forget();
      this.#previous?.stop();
      if (error !== undefined) for (const callbacks of this.#callbacks) callbacks.onStop?.(error);
    };
    const sub = nonreactive(() =>
      defaultConnection().subscribe(this.publicationName, ...parameters, { onReady, onStop }),
    );
    return sub;
  }

  /** Asks the server anew. What the earlier subscription brought stays until the new one has brought it. */
  renew(parameters: readonly unknown[]): void {
    this.startedAt = new Date();
    this.#previous?.stop();
    this.#previous = this.sub;
    this.sub = this.#open(parameters);
  }

  /** A reactive source. */
  ready = (): boolean => this.sub.ready() || this.#previous?.ready() === true;

  hear(callbacks: unknown): () => void {
    if (!isCallbacks(callbacks)) return () => {};
    this.#callbacks.add(callbacks);
    return () => this.#callbacks.delete(callbacks);
  }

  protected override end(): void {
    this.#previous?.stop();
    this.sub.stop();
  }
}

/** What one asker holds of a shared subscription. */
export class ManagedHandle {
  constructor(
    readonly shared: ManagedSubscription,
    /** Lets go; the subscription itself ends some time after the last one has. */
    readonly stop: () => void,
  ) {}

  get publicationName(): string {
    return this.shared.publicationName;
  }
  get args(): SubscriptionArguments {
    return this.shared.args;
  }
  get startedAt(): Date {
    return this.shared.startedAt;
  }
  get sub(): SubscriptionHandle {
    return this.shared.sub;
  }
  get hash(): string {
    return this.shared.hash;
  }

  /** A reactive source. */
  ready = (): boolean => this.shared.ready();
  stopNow = (): void => this.shared.stopNow();
}

/** Keeps the client's subscriptions: equal ones are one, and outlive the screen that asked for them a little. */
export class SubscriptionManager {
  readonly #kept = new KeptCache<ManagedSubscription>();
  readonly cache: Readonly<Record<string, ManagedSubscription>> = this.#kept.entries;

  /** The last argument holds the callbacks. */
  subscribe(...args: SubscriptionArguments): ManagedHandle {
    return this.subscribeExpireIn({}, ...args);
  }

  subscribeExpireIn(options: KeepOptions, ...args: SubscriptionArguments): ManagedHandle {
    const hash = stringify(args.slice(0, -1));
    const { entries } = this.#kept;
    const shared = (entries[hash] ??= new ManagedSubscription(hash, this.#kept, args));
    const leave = shared.use(options);
    const unhear = shared.hear(args.at(-1));
    return new ManagedHandle(shared, () => {
      unhear();
      leave();
    });
  }
}

const subscriptionManager = new SubscriptionManager();

export default subscriptionManager;

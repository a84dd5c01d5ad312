import { defaultConnection } from "korvessa-platform/client/default";
import type { SubscriptionHandle } from "korvessa-platform/client/subscriptions";
import { isClient } from "korvessa-platform/environment";
import subscriptionManager, {
  type SubscriptionManager,
} from "korvessa-utilities/lib/ddp/subscription-manager";
import subscriptionThrower from "korvessa-utilities/lib/ddp/subscription-thrower";
import { isOnline } from "korvessa-utilities/lib/offline/offline";
import { withScope } from "korvessa-utilities/lib/scope/client-scope";

declare global {
  var subsManager: SubscriptionManager | undefined;
}

if (isClient) globalThis.subsManager = subscriptionManager;

/** A subscription, or whatever is waited for and ended like one. */
export type Awaited = Readonly<{
  ready(): boolean;
  stop(): void;
  /** Ends it at once, for everybody who shares it. */
  stopNow?(): void;
  hash?: string;
  sub?: SubscriptionHandle;
}>;

export type SubscriberConfig = Readonly<{
  /** How long the subscriptions are kept when nobody uses them any more, in minutes; -1 for ever. */
  expireIn?: number | null;
  /** Leaves out the manager: the subscription is not shared and ends at once. */
  legacy?: boolean;
  /** The subscriptions stay when the computation in which they were made ends. */
  skipAutoStop?: boolean;
}>;

/** The name of a publication, its parameters, and perhaps a last record with `options`. */
export type Wanted = readonly [name: string, parameters?: object | undefined, ...extras: unknown[]];

const isWanted = (given: Wanted | []): given is Wanted => given.length > 0;

/** Holds subscriptions that belong together. The client's scope travels with each. */
export default class Subscriber {
  readonly subscriptions: Awaited[] = [];

  constructor(
    readonly config: SubscriberConfig = {},
    ...first: Wanted | []
  ) {
    if (isWanted(first)) this.add(...first);
  }

  add(...wanted: Wanted): this {
    const [name, parameters = {}, ...extras] = wanted;
    const { expireIn, legacy, skipAutoStop } = this.config;
    const given = [withScope(parameters), ...(extras.length > 0 ? extras : [null])] as const;
    const callbacks = subscriptionThrower(name, wanted);
    if (legacy) {
      const sub = defaultConnection().subscribe(name, ...given, callbacks);
      return this.addSubscription({ sub, ready: sub.ready, stop: sub.stop });
    }
    return this.addSubscription(
      expireIn === undefined
        ? subscriptionManager.subscribe(name, ...given, callbacks)
        : subscriptionManager.subscribeExpireIn(
            { expireTime: expireIn, skipAutoStop },
            name,
            ...given,
            callbacks,
          ),
    );
  }

  addSubscription(subscription: Awaited): this {
    this.subscriptions.push(subscription);
    return this;
  }

  /** Without a connection screens show what the device has. A reactive source. */
  ready(): boolean {
    if (isClient && !isOnline({ reactive: true, callerName: "subscriber" })) return true;
    return this.subscriptions.every((subscription) => subscription.ready());
  }

  isLoading(): boolean {
    return !this.ready();
  }

  stop(): void {
    for (const subscription of this.subscriptions) subscription.stop();
  }

  first(): SubscriptionHandle | undefined {
    return this.subscriptions[0]?.sub;
  }
}

import type { SubscriptionCallbacks } from "korvessa-platform/client/subscriptions";
import type { ManagedHandle, ManagedSubscription } from "korvessa-utilities/lib/ddp/subscription-manager";
import subscriptionThrower from "korvessa-utilities/lib/ddp/subscription-thrower";

type Cached = Pick<ManagedHandle | ManagedSubscription, "args">;

/** What was asked for: the name, the parameters and what else was given. */
export const withoutCallbacks = ({ args }: Cached): readonly unknown[] => args.slice(0, -1);

/** For asking the same again. */
export const createNewCallbacks = (handle: Cached): SubscriptionCallbacks =>
  subscriptionThrower(handle.args[0], withoutCallbacks(handle));

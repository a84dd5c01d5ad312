import Subscriber, { type Wanted } from "korvessa-utilities/lib/ddp/subscriber";

/** Subscribes with a time of its own, in minutes, for which the subscription is kept after its last user. */
export const subscribeExpireIn = (expireIn: number | null, ...wanted: Wanted): Subscriber =>
  new Subscriber({ expireIn }, ...wanted);

/** The same for a subscription that outlives the computation in which it is made. */
export const subscribeExpireInUnmanaged = (expireIn: number | null, ...wanted: Wanted): Subscriber =>
  new Subscriber({ expireIn, skipAutoStop: true }, ...wanted);

import Subscriber, { type Wanted } from "korvessa-utilities/lib/ddp/subscriber";

/** The common way to subscribe: what was asked for is shared, and kept for a while after its last user. */
export const subscribe = (...wanted: Wanted): Subscriber => new Subscriber({}, ...wanted);

/*
 * Opens the subscriptions that live as long as the page and gathers them in one subscriber, which
 * the caller gets back. Importing the module already registers the receiver for the first
 * documents, so it is in place before `subscribeInitialData` can ask for them.
 */
import type { Collection } from "korvessa-platform/collection/collection";
import { getCollection } from "korvessa-platform/collection/registry";
import { onScopeNotFoundError } from "korvessa-ui/components/shared/errors/renderers";
import { logAppInitialization } from "korvessa-utilities/common/logs/app-initialization";
import { memberOf } from "korvessa-utilities/common/operation";
import { SUBSCRIBE_NEVER_EXPIRES } from "korvessa-utilities/constants/performance";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import { receiveAnswersOf } from "korvessa-utilities/lib/ddp/method-poll-data/received";
import { subscribeMethod } from "korvessa-utilities/lib/ddp/method-poll-data/subscribe-with-method";
import { subscribeExpireIn } from "korvessa-utilities/lib/ddp/subscribe-expire-in";
import type Subscriber from "korvessa-utilities/lib/ddp/subscriber";
import { keepPreloaded } from "korvessa-utilities/lib/fast-methods/preloaded";

declare global {
  /** For automated tests. */
  var TestsCollection: Collection | undefined;
}

const FIRST_DOCUMENTS = "cordovaInitialData";

// They hurry ahead of the subscription, as those that a browser gets with its page.
receiveAnswersOf(FIRST_DOCUMENTS, (_terms, documents) => keepPreloaded(documents));

/** Subscribes to what every page needs, for as long as the page lives. */
export function subscribeInitialData(): Subscriber {
  logAppInitialization("subscribeInitialData", window.location);
  // This subscriber is the one to which the others are added below. Its error handler puts a
  // message in the application's place when the site is not found.
  const subscriber = subscribeExpireIn(
    SUBSCRIBE_NEVER_EXPIRES,
    "extraInitialData",
    {},
    onScopeNotFoundError({ keep: true }),
  );
  // The answer to this method reaches the receiver registered above, which keeps the documents as
  // preloaded ones.
  if (isCordova()) subscriber.addSubscription(subscribeMethod(FIRST_DOCUMENTS));
  // Only under the test flag is the collection put on `globalThis`, and its subscription then
  // joins the same subscriber.
  if (memberOf(globalThis, "isTest")) {
    globalThis.TestsCollection = getCollection("tests");
    subscriber.addSubscription(subscribeExpireIn(SUBSCRIBE_NEVER_EXPIRES, "tests/tests#all"));
  }
  return subscriber;
}

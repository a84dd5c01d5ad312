import { isLoggingOut } from "korvessa-platform/accounts/client";
import type { SubscriptionCallbacks } from "korvessa-platform/client/subscriptions";
import { isFields } from "korvessa-platform/ejson";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { _console } from "korvessa-utilities/common/console";
import { memberOf } from "korvessa-utilities/common/operation";
import {
  HASH_PREFIX_FORMAT,
  objectToString,
  stringToObject,
} from "korvessa-utilities/common/url/query-string-helper";
import { PERMISSION_DENIED_ERROR, SCOPE_NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";
import { isApp } from "korvessa-utilities/lib/app/is-app";

/** May be given as a subscription's last argument. */
export type SubscriptionExtras = Readonly<{
  options: Readonly<{
    onError?: (publicationName: string, error: unknown) => void;
    /** The subscription survives signing out. */
    keep?: boolean;
    [option: string]: unknown;
  }>;
}>;

function tellCaller(name: string, args: readonly unknown[], error: unknown): void {
  const last = args.at(-1);
  const onError = isFields(last) ? memberOf(last["options"], "onError") : undefined;
  if (typeof onError === "function") onError(name, error);
}

let tellUser = (_error: unknown): void => {};

/** Tells users of subscriptions that have failed: what these should have brought is waited for in vain. */
export function tellFailedSubscriptionsBy(tell: (error: unknown) => void): void {
  tellUser = tell;
}

/** The callbacks with which every subscription is made: who asked, the log and the page's routes hear of errors. */
export default function subscriptionThrower(name: string, args: readonly unknown[]): SubscriptionCallbacks {
  return {
    onStop(error) {
      if (!error) return;
      const code = memberOf(error, "error");
      const isDenied = code === PERMISSION_DENIED_ERROR;
      if (isDenied && nonreactive(isLoggingOut)) return;
      _console.error(`Error in publication ${name}:`, error);
      tellCaller(name, args, error);
      // Pages say themselves that they are not for the reader, or not there.
      if (!isDenied && code !== SCOPE_NOT_FOUND_ERROR) tellUser(error);
      if (!isDenied || !isApp) return;
      const query = { ...stringToObject(window.location.hash), error: PERMISSION_DENIED_ERROR };
      window.location.hash = `${HASH_PREFIX_FORMAT}?${objectToString(query)}`;
    },
  };
}

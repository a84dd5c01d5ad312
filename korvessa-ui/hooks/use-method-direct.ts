import { callServerAsync } from "korvessa-platform/client/default";
import { type CallState, useCallState } from "korvessa-ui/hooks/call-state";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import { getScopeFromReduxStoreOrNull } from "korvessa-utilities/lib/scope/client-scope";
import { useCallback } from "korvessa-vendor/react";

type Options<Data> = Readonly<{
  /** Makes what the component keeps of an answer. Whoever has called gets the answer itself. */
  transform?: (result: unknown) => Data;
}>;

type Used<Data> = CallState<Data> & Readonly<{ call: (...parts: readonly object[]) => Promise<unknown> }>;

const asItIs = (result: unknown): unknown => result;

/**
 * Lets a component call a server method as it is: nothing is kept for later when there is no connection. What is given
 * becomes one argument. A phone adds its own scope, since its address says nothing of the community.
 */
export function useMethodDirect<Data = unknown>(name: string, options?: Options<Data>): Used<Data>;
export function useMethodDirect(name: string, { transform = asItIs }: Options<unknown> = {}): Used<unknown> {
  const { state, follow } = useCallState(transform);
  const call = useCallback(
    (...parts: readonly object[]) => {
      const scope = isCordova() ? getScopeFromReduxStoreOrNull() : null;
      return follow(callServerAsync(name, [Object.assign({}, ...parts, scope)]));
    },
    [name, follow],
  );
  return { ...state, call };
}

/*
 * Wraps a callback-style server call in a promise and passes it to useCallState, whose state is
 * returned together with call and reset. Options for the call itself go to callMethod, while
 * transform goes only to the kept state.
 */
import { type CallState, useCallState } from "korvessa-ui/hooks/call-state";
import { type Callable, type CallMethodOptions, call as callMethod } from "korvessa-utilities/lib/ddp/call";
import { useCallback } from "korvessa-vendor/react";

type Options<Result, Data> = Pick<CallMethodOptions, "queueIfOffline" | "isRead" | "tellsRefusal"> &
  Readonly<{
    /** Makes what the component keeps of an answer. Whoever has called gets the answer itself. */
    transform?: (result: Result) => Data;
  }>;

type Used<Argument, Result, Data> = CallState<Data> &
  Readonly<{
    call: (argument?: Argument) => Promise<Result>;
    reset: () => void;
  }>;

/**
 * One function for the whole module, so the default transform is the same at each render.
 */
const asItIs = (result: unknown): unknown => result;

/** Lets a component call a server method, with the client's scope, and see how its last call goes. */
export function useMethod<Argument extends object, Result, Data = Awaited<Result>>(
  method: Callable<Argument, Result>,
  options?: Options<Awaited<Result> | undefined, Data>,
): Used<Argument, Awaited<Result> | undefined, Data>;
export function useMethod<Data = unknown>(
  method: string,
  options?: Options<unknown, Data>,
): Used<object, unknown, Data>;
export function useMethod(
  method: string | Callable<object>,
  {
    transform = asItIs,
    queueIfOffline = true,
    isRead = false,
    tellsRefusal = false,
  }: Options<unknown, unknown> = {},
): Used<object, unknown, unknown> {
  const { state, follow, reset } = useCallState(transform);
  // Keeps its identity while the method, the options and follow stay the same, so effects can
  // depend on it; a callable created at each render would defeat that.
  const call = useCallback(
    (argument: object = {}) =>
      follow(
        new Promise((resolve, reject) => {
          // Only undefined means success: an error of null would reject too.
          const answer = (error: unknown, result: unknown): void =>
            error === undefined ? resolve(result) : reject(error);
          const options = { queueIfOffline, isRead, tellsRefusal };
          // Both branches make the same call; the test narrows the type of method.
          if (typeof method === "string") callMethod(method, argument, answer, undefined, options);
          else callMethod(method, argument, answer, undefined, options);
        }),
      ),
    [method, queueIfOffline, isRead, tellsRefusal, follow],
  );
  return { ...state, call, reset };
}

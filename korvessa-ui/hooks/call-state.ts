/*
 * Tracks a component's asynchronous calls in a reducer, from loading to data or an error, while
 * the caller still receives the promise's own outcome.
 */
import { useCallback, useReducer } from "korvessa-vendor/react";

export type CallState<Data> = Readonly<{
  isLoading: boolean;
  data: Data | undefined;
  /** Why the last call has failed. */
  error: unknown;
}>;

type Change<Data> =
  | Readonly<{ type: "loading" | "reset" }>
  | Readonly<{ type: "success"; data: Data }>
  | Readonly<{ type: "failure"; error: unknown }>;

const IDLE = { isLoading: false, data: undefined, error: undefined };

function reduce<Data>(state: CallState<Data>, change: Change<Data>): CallState<Data> {
  // The last data or error stays visible while the next call runs.
  if (change.type === "loading") return { ...state, isLoading: true };
  // Starting from `IDLE` drops an older error; a failure likewise drops older data.
  if (change.type === "success") return { ...IDLE, data: change.data };
  if (change.type === "failure") return { ...IDLE, error: change.error };
  return IDLE;
}

/** How a component's calls of one method go. `follow` passes on what becomes of the call. */
export function useCallState<Result, Data>(transform: (result: Result) => Data) {
  const [state, dispatch] = useReducer(reduce<Data>, IDLE);
  const reset = useCallback(() => dispatch({ type: "reset" }), []);
  // Keeps its identity as long as `transform` does, so a transform written inline makes a new
  // `follow` with each drawing.
  const follow = useCallback(
    async (calling: Promise<Result>): Promise<Result> => {
      dispatch({ type: "loading" });
      try {
        const result = await calling;
        // An error thrown by `transform` also counts as a failure of the call.
        dispatch({ type: "success", data: transform(result) });
        return result;
      } catch (error) {
        dispatch({ type: "failure", error });
        throw error;
      }
    },
    [transform],
  );
  return { state, follow, reset };
}

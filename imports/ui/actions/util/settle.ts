import type { Callbacks } from "imports/ui/actions/util/callbacks";
import type { AppThunk } from "korvessa-ui/store-state";

/** Takes a call's error, or nothing when it has succeeded. */
export type Done = (error?: unknown) => void;

/** An action of which its caller hears by callbacks and by a promise without a value. */
export const settledBy =
  (
    work: (done: Done) => void,
    { onSuccess, onError }: Callbacks,
    /** What the promise fails with. */
    toReason: (error: unknown) => unknown = (error) => error,
  ): AppThunk<Promise<void>> =>
  () =>
    new Promise((resolve, reject) => {
      work((error) => {
        if (error !== undefined) {
          onError?.(error);
          reject(toReason(error));
          return;
        }
        onSuccess?.();
        resolve();
      });
    });

import { type Callbacks, reasonOf } from "imports/ui/actions/util/callbacks";
import type { AppThunk } from "korvessa-ui/store-state";
import { _console } from "korvessa-utilities/common/console";
import { type Callable, call } from "korvessa-utilities/lib/ddp/call";

type ActionCreator<Input, Result> = (input: Input, callbacks?: Callbacks) => AppThunk<Promise<Result>>;

const NO_METHOD = "No method was found to call.";

/** Makes an action that calls one method. Its promise gives the method's answer, or fails with the error's reason. */
function crudAction<Argument extends object, Result>(
  method: Callable<Argument, Result> | undefined,
): ActionCreator<Argument, Awaited<Result>>;
function crudAction<Input, Argument extends object, Result>(
  method: Callable<Argument, Result> | undefined,
  toTerms: (input: Input) => Argument,
): ActionCreator<Input, Awaited<Result>>;
function crudAction(
  method: Callable<object> | undefined,
  toTerms: (input: object) => object = (input) => input,
): ActionCreator<object, unknown> {
  return (input, { onSuccess, onError } = {}) =>
    () =>
      new Promise((resolve, reject) => {
        const terms = toTerms(input);
        const fail = (reason: string | undefined): void => {
          onError?.(reason);
          reject(reason);
        };
        if (!method) return fail(NO_METHOD);
        call(method, terms, (error, result) => {
          if (error !== undefined) {
            _console.error("[debug] Error calling method:", error);
            return fail(reasonOf(error));
          }
          onSuccess?.();
          resolve(result);
        });
      });
}

export default crudAction;

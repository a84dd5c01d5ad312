import { type Callbacks, reasonOf } from "imports/ui/actions/util/callbacks";
import type { AppThunk } from "korvessa-ui/store-state";
import { _console } from "korvessa-utilities/common/console";
import { type Callable, call } from "korvessa-utilities/lib/ddp/call";
import { isOnline } from "korvessa-utilities/lib/offline/offline";
import { once } from "korvessa-vendor/lodash";

type ActionCreator<Input, Result> = (input: Input, callbacks?: Callbacks) => AppThunk<Promise<Result>>;

const NO_METHOD = "No method was found to call.";

/**
 * Makes an action that calls one method. Its promise gives the method's answer, or fails with the error's reason. Without
 * a connection it gives what the method answers on the page, where it shows what the device will send later.
 */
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
        const end = once((tell: () => void) => tell());
        const succeed = (result: unknown): void =>
          end(() => {
            onSuccess?.();
            resolve(result);
          });
        const refuse = (error: unknown): void => {
          _console.error("[debug] Error calling method:", error);
          end(() => fail(reasonOf(error)));
        };
        call(method, terms, succeed, refuse, { isConnected: isOnline({ callerName: "crudAction" }) });
      });
}

export default crudAction;

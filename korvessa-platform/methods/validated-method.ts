import { callServer, callServerAsync } from "korvessa-platform/client/default";
import type { CallCallback, CallOptions } from "korvessa-platform/client/calls";
import { isClient } from "korvessa-platform/environment";
import { callHere } from "korvessa-platform/methods/call-here";
import type { MethodInvocation } from "korvessa-platform/methods/invocation";
import { type Promptness, registerMethod } from "korvessa-platform/methods/registry";

export type ValidateMethod = (this: MethodInvocation, argument: unknown) => void;

/** Written as a method's type, so that a body may name what its validation lets through. */
type RunMethod<Argument, Result> = {
  run(this: MethodInvocation, argument: Argument, ...more: unknown[]): Result;
}["run"];

export interface MethodOptions<Argument = unknown, Result = unknown> extends Promptness {
  /** The name by which clients call the method. */
  name: string;
  /** Throws when the argument is not what `run` expects; null when anything will do. */
  validate?: ValidateMethod | null | undefined;
  run?: RunMethod<Argument, Result> | undefined;
  /** Applied in list order: each wraps what the earlier ones made of `run`, so the last one runs first. */
  mixins?: readonly MethodMixin[] | undefined;
  /** How the client sends the call. */
  applyOptions?: CallOptions | undefined;
  /** Further options are for the mixins. */
  [option: string]: unknown;
}

export type MethodMixin = (options: MethodOptions) => MethodOptions;

/**
 * A server method as an object that both sides share. In the browser a call runs the method ahead of the
 * server, against the cache; on the server it runs at once, on behalf of whoever called the calling code.
 * What a method does after its first `await` is for the server alone: in the browser nobody would take it back.
 */
export class ValidatedMethod<Argument = unknown, Result = unknown> {
  readonly name: string;
  validate: ValidateMethod;
  run: RunMethod<unknown, unknown>;
  applyOptions: CallOptions;

  constructor(options: MethodOptions<Argument, Result>) {
    let mixed: MethodOptions = options;
    for (const mixin of options.mixins ?? []) mixed = mixin(mixed);
    const { name, validate, run, applyOptions, isPrompt } = mixed;
    if (typeof name !== "string" || name === "") throw new Error("A method needs a name");
    if (validate === undefined) throw new Error(`Method "${name}" needs a "validate", or null for none`);
    if (typeof run !== "function") throw new Error(`Method "${name}" has nothing to run`);
    this.name = name;
    this.validate = validate ?? (() => {});
    this.run = run;
    this.applyOptions = { returnSimulation: true, throwSimulationErrors: true, ...applyOptions };
    const execute = (invocation: MethodInvocation, argument: unknown) => {
      this.validate.call(invocation, argument);
      return this.run.call(invocation, argument);
    };
    registerMethod(
      name,
      function (argument) {
        return execute(this, argument);
      },
      { isPrompt },
    );
  }

  /**
   * Calls the method. In the browser it answers what the simulation gave; the server's answer comes to the
   * callback. On the server it answers the method's own result. The options are for this call alone.
   */
  call(argument: Argument, callback?: CallCallback<Result>, options?: CallOptions): Result | undefined {
    const answer: CallCallback | undefined =
      callback &&
      ((error, result) => callback(error, error === undefined ? promised<Result>(result) : undefined));
    if (isClient)
      return promised(callServer(this.name, [argument], { ...this.applyOptions, ...options }, answer));
    if (!answer) return promised(callHere(this.name, [argument]));
    callHereAsync(this.name, argument).then(
      (result) => answer(undefined, result),
      (error: unknown) => answer(error),
    );
    return undefined;
  }

  /** Calls the method and waits for its answer; in the browser that is the server's. */
  async callAsync(argument: Argument): Promise<Awaited<Result>> {
    if (isClient)
      return promised<Awaited<Result>>(await callServerAsync(this.name, [argument], this.applyOptions));
    return promised<Awaited<Result>>(await callHereAsync(this.name, argument));
  }
}

const callHereAsync = async (name: string, argument: unknown): Promise<unknown> =>
  await callHere(name, [argument]);

/** Neither the websocket nor a mixin knows a method's types: for them its own declaration is taken at its word. */
function promised<Result>(result: unknown): Result;
function promised(result: unknown): unknown {
  return result;
}

import { reportErrorsOf } from "korvessa-platform/client/callbacks";
import { MethodError } from "korvessa-platform/errors";

export type CallOptions = Readonly<{
  /** Fails with "invocation-failed" instead of being sent again when the connection was lost meanwhile. */
  noRetry?: boolean | undefined;
  /**
   * Is only run ahead of the server, and fails as one whose connection is lost as soon as there is one: the device makes it
   * in its turn.
   */
  isLeft?: boolean | undefined;
  /** Names this call wherever it is repeated, so that the server carries it out once. */
  key?: string | undefined;
  /** Holds later calls back until this one is answered. */
  wait?: boolean | undefined;
  /** Answers what the method gave when it was run ahead of the server. */
  returnSimulation?: boolean | undefined;
  /** Does not send a call whose simulation has failed, and passes that error on. */
  throwSimulationErrors?: boolean | undefined;
}>;

/** Takes the error, else the result. */
export type CallCallback<Result = unknown> = (error: unknown, result?: Result) => void;

export const INVOCATION_FAILED = "invocation-failed";

export const notSentLater = (): MethodError =>
  new MethodError(
    INVOCATION_FAILED,
    "The connection was lost before the answer came, and the call was made with noRetry",
  );

type Outcome = Readonly<{ error: unknown; result: unknown }>;

type Call = {
  readonly id: string;
  readonly message: object;
  readonly options: CallOptions;
  readonly callback: CallCallback;
  isSent: boolean;
  outcome?: Outcome;
  /** Whether the documents that the call has changed are all here. */
  hasData: boolean;
};

/** Calls on their way, in the order in which they were made. */
export class Calls {
  readonly #all = new Map<string, Call>();

  constructor(readonly send: (message: object) => void) {}

  add(id: string, message: object, options: CallOptions, callback: CallCallback): void {
    this.#all.set(id, { id, message, options, callback, isSent: false, hasData: false });
  }

  /** Sends what has not been sent, up to a call that the others wait for. */
  sendWaiting(): void {
    for (const call of this.#all.values()) {
      if (!call.isSent) {
        call.isSent = true;
        this.send(call.message);
      }
      if (call.options.wait && !call.outcome) return;
    }
  }

  answered(id: string, outcome: Outcome): void {
    const call = this.#all.get(id);
    if (!call) return;
    call.outcome = outcome;
    this.#finish(call);
  }

  dataIsHere(id: string): void {
    const call = this.#all.get(id);
    if (!call) return;
    call.hasData = true;
    this.#finish(call);
  }

  #finish(call: Call): void {
    if (!call.outcome || !call.hasData) return;
    this.#all.delete(call.id);
    const { error, result } = call.outcome;
    if (error === undefined) reportErrorsOf(call.callback, undefined, result);
    else reportErrorsOf(call.callback, error);
  }

  /**
   * Calls without an answer are to be sent again when the connection is back. Answers the ids of those that
   * must not be: they have failed.
   */
  connectionWasLost(): string[] {
    const failed = this.#fail(
      ({ isSent, outcome, options }) => isSent && !outcome && options.noRetry === true,
    );
    for (const call of this.#all.values()) if (!call.outcome) call.isSent = false;
    return failed;
  }

  /** Has other calls go on with all that are not answered. Answers their ids. */
  moveTo(others: Calls): string[] {
    const moved = [...this.#all.values()].filter(({ outcome }) => !outcome);
    for (const call of moved) {
      this.#all.delete(call.id);
      others.#all.set(call.id, { ...call, isSent: false });
    }
    return moved.map(({ id }) => id);
  }

  /** Nobody will answer any more. */
  failAll(): void {
    this.#fail(() => true);
  }

  /** Fails the calls that this connection is never to send. Answers their ids. */
  connectionIsThere(): string[] {
    return this.#fail(({ options }) => options.isLeft === true);
  }

  /** Fails the calls that were made without a connection and must not be sent late. Answers their ids. */
  connectionIsBack(): string[] {
    return this.#fail(({ outcome, options }) => !outcome && options.noRetry === true);
  }

  #fail(isMeant: (call: Call) => boolean): string[] {
    const failed = [...this.#all.values()].filter(isMeant);
    for (const { id } of failed) this.#all.delete(id);
    for (const { callback } of failed) reportErrorsOf(callback, notSentLater());
    return failed.map(({ id }) => id);
  }

  /** Ids of the answered calls whose data the lost connection did not bring any more. */
  withoutData(): string[] {
    return [...this.#all.values()].filter(({ outcome, hasData }) => outcome && !hasData).map(({ id }) => id);
  }
}

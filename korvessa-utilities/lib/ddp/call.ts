import { userId } from "korvessa-platform/accounts/current-user";
import type { CallCallback, CallOptions } from "korvessa-platform/client/calls";
import { INVOCATION_FAILED } from "korvessa-platform/client/calls";
import { callServer, defaultConnection } from "korvessa-platform/client/default";
import { isClient } from "korvessa-platform/environment";
import { MethodError } from "korvessa-platform/errors";
import { isServersFault } from "korvessa-platform/methods/caller-error";
import type { ValidatedMethod } from "korvessa-platform/methods/validated-method";
import { randomId } from "korvessa-platform/random";
import { nonreactive } from "korvessa-platform/reactivity/computation";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { logOffline } from "korvessa-utilities/common/logs/offline";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { lineOf } from "korvessa-utilities/lib/ddp/methods-store";
import { hasCallsBefore, OfflineCall, standInLine } from "korvessa-utilities/lib/ddp/offline-calls";
import { noteUnsavedChange } from "korvessa-utilities/lib/ddp/unsaved-changes";
import { WatchdogDisconnectHelper } from "korvessa-utilities/lib/ddp/watchdog-disconnect-helper";
import { isOnline } from "korvessa-utilities/lib/offline/offline";
import { withScope } from "korvessa-utilities/lib/scope/client-scope";

export type Callable<Argument = unknown, Result = unknown> = ValidatedMethod<Argument, Result> &
  Readonly<{
    /** The method only reads: its calls may be carried out twice, and their answers are not kept. */
    isRead?: boolean | undefined;
    /** Each call takes the one before back: equal ones are never taken for one. */
    isToggle?: boolean | undefined;
  }>;

export type CallMethodOptions = Readonly<{
  /** The caller knows that there is a connection, and waits for the server's answer alone. */
  isConnected?: boolean;
  /** False keeps the call off the device, as one that carries a password, or means nothing later on. */
  queueIfOffline?: boolean;
  /** For a method that is called by its name and only reads. */
  isRead?: boolean;
  /** The caller tells the user of each refusal, also of one that comes after the call was shown as done. */
  tellsRefusal?: boolean;
  /** The user has changed nothing with it, as with a statistic: nobody is asked to keep the page open for it. */
  isUnnoticed?: boolean;
  /**
   * Hears that the device or the page has the call, and no answer has come: its user need not wait. What the server says later is the
   * device's to tell, unless the caller does with `tellsRefusal`.
   */
  onKept?: () => void;
  /** The user has been told already that it is done. */
  isPromised?: boolean;
  /**
   * Made later it is another call: what the server has said to the first one, which the page has not heard, is no answer to
   * it. The method must know by itself what it has done already.
   */
  isAnotherLater?: boolean;
}>;

/** A connection that has died is noticed only after a while. Who has no answer by then may close the page without a word. */
const KEEP_AFTER = 4000;

/** Keep what has no answer yet. A page that is put away may never come back. */
const unanswered = new Set<(isHurried: boolean) => void>();
function keepAll(): void {
  for (const keepLate of unanswered) keepLate(true);
}
if (isClient) {
  addEventListener("pagehide", keepAll);
  document.addEventListener("visibilitychange", () => {
    if (document.visibilityState === "hidden") keepAll();
  });
}

/**
 * A call without retry has lost its connection, or somebody has signed out before it was refused: its copy on the device
 * is made instead, when its user is there.
 */
const isLeftToTheCopy = (error: unknown, caller: string | null): boolean =>
  error instanceof MethodError &&
  ((error.error === INVOCATION_FAILED && error.message.includes("noRetry")) ||
    nonreactive(userId) !== caller);

/**
 * Calls a server method with the client's scope. Failures arrive in the callbacks, never as exceptions.
 *
 * - `call(method, args, (error, result) => …)` hears the server's answer.
 * - `call(method, args, (result) => …, (error) => …)`, for a method object only, hears at once what the method
 *   answers when it is run ahead of the server, and then the server's answer.
 *
 * Without a connection, or when no answer comes, the call is also kept on the device until the server has answered it.
 * The device makes it when the connection is back, and whoever has called hears that answer if the page is still there.
 */
export function call(
  method: string,
  args?: object,
  callback?: CallCallback,
  onError?: undefined,
  options?: CallMethodOptions,
): void;
export function call<Argument, Result>(
  method: Callable<Argument, Result>,
  args: Argument,
  callback: ((result: Result) => void) | undefined,
  onError: (error: unknown) => void,
  options?: CallMethodOptions,
): void;
export function call<Argument, Result>(
  method: Callable<Argument, Result>,
  args?: Argument,
  callback?: CallCallback<Result>,
  onError?: undefined,
  options?: CallMethodOptions,
): void;
export function call(
  method: string | Callable,
  args: object = {},
  callback?: (...given: unknown[]) => void,
  onError?: (error: unknown) => void,
  options: CallMethodOptions = {},
): void {
  const isByName = typeof method === "string";
  const name = isByName ? method : method.name;
  const isRead = isByName ? options.isRead : method.isRead;
  const mayBeKept = !isAdmin && options.queueIfOffline !== false;
  const isOffline = mayBeKept && !isOnline({ callerName: "callMethod" });
  // A loss counts as online for its first attempts to connect again. What is done meanwhile outlives the page too.
  const isReached = nonreactive(() => defaultConnection().status().connected);
  const isInterrupted = mayBeKept && !isRead && !isReached;
  const caller = nonreactive(userId);
  const watchdog = new WatchdogDisconnectHelper(`method/${name}`);
  const terms = withScope(args);
  const line = lineOf(caller, name, terms);
  const key = randomId();
  const keyOfCopy = options.isAnotherLater ? randomId() : key;
  const madeAt = Date.now();
  const store = mayBeKept ? globalThis.methodsStore : undefined;
  const isToggle = isByName ? false : method.isToggle;
  const { isUnnoticed } = options;
  const isSafe = isRead || isUnnoticed ? undefined : noteUnsavedChange();
  const keep = (how: Readonly<{ isShown?: boolean; isHurried?: boolean }> = {}): OfflineCall | undefined => {
    const made = { key: keyOfCopy, methodName: name, args: terms, isToggle, madeAt, caller, isUnnoticed };
    const kept = store && new OfflineCall(store, { ...made, isOnConnection: !isLeft, ...how });
    void kept?.isKept().then((isKept) => isKept && isSafe?.());
    return kept;
  };
  const isAnotherLater = store !== undefined && options.isAnotherLater === true;
  // What was done before goes first, unless the method goes by the time of each call.
  const isBehind = store !== undefined && !isRead && !isAnotherLater && hasCallsBefore(store, line);
  // The page also counts as offline for a moment after the connection is back.
  const isLeft = store !== undefined && !isRead && (isOffline || isBehind);
  const isForDevice = isOffline || isBehind || isAnotherLater;
  let copy = isForDevice || isInterrupted ? keep() : undefined;
  if (!copy) logOffline(`NOT saving method: ${name} for offline sync`);

  let { isPromised: isShown = false } = options;
  let isAnswered = false;
  const isSplit = !isByName && onError !== undefined;
  const deliver = (error: unknown, result: unknown): void => {
    if (!isSplit) callback?.(error, result);
    else if (error === undefined) callback?.(result);
    else onError(error);
  };
  const answer: CallCallback = (error, result) => {
    watchdog.cancel();
    clearTimeout(timer);
    unanswered.delete(keepLate);
    isAnswered = true;
    if (!copy) {
      isSafe?.();
      return deliver(error, result);
    }
    // Who was told that it is done hears the rest from the device, which also asks a server in trouble again.
    const isFault = error instanceof MethodError && isServersFault(error);
    const isForUser = isShown && error !== undefined && (isFault || !options.tellsRefusal);
    if (!isForUser && !isLeftToTheCopy(error, caller)) {
      isSafe?.();
      copy.answered().catch((failure: unknown) => console.error(`${name} stays on the device:`, failure));
      return deliver(error, result);
    }
    void copy.onAnswer(deliver, options.tellsRefusal).then((isKept) => {
      if (!isKept) return sendAgain(error);
      logOffline(`Swallowed error ${textOf(error, "error")} on method because of noRetry`);
      tellKept();
    });
  };

  /** The device had no room for the call that was left to it: now the page alone has it. */
  const sendAgain = (error: unknown): void => {
    copy = undefined;
    if (memberOf(error, "error") !== INVOCATION_FAILED || nonreactive(userId) !== caller) answer(error);
    else callServer(name, [terms], { key }, answer);
  };

  const tellKept = (): void => {
    if (isShown || !options.onKept) return;
    isShown = true;
    options.onKept();
  };
  const hearShown = (shown: unknown): void => {
    if (!isSplit || !shown) return;
    isShown = true;
    watchdog.cancel();
    callback?.(shown);
  };
  const keepLate = (isHurried: boolean): void => {
    unanswered.delete(keepLate);
    // What somebody has done is not left to whoever has signed in since.
    if (nonreactive(userId) !== caller) return;
    copy = keep({ isShown: true, isHurried });
    copy?.onShown(hearShown);
  };
  if (!copy && store && !isRead) unanswered.add(keepLate);
  const beLate = (): void => {
    if (unanswered.has(keepLate)) keepLate(false);
    void copy?.isKept().then((isKept) => isKept && !isAnswered && tellKept());
  };
  const timer = copy || unanswered.has(keepLate) ? setTimeout(beLate, KEEP_AFTER) : undefined;

  // Whoever has no copy on the device sends the call again themselves, for else it would be lost.
  const sending: CallOptions = {
    noRetry: isForDevice && copy !== undefined,
    key: isRead ? undefined : key,
    isLeft,
  };
  if (isLeft) standInLine(keyOfCopy, line);
  if (isByName) {
    callServer(name, [terms], sending, answer);
    return;
  }
  if (!isOffline) copy?.onShown(hearShown);
  const simulated = method.call(terms, answer, sending);
  if (!options.isConnected) hearShown(simulated);
  // Where the device keeps nothing the page sends it later.
  if (isOffline) void Promise.resolve(copy?.isKept() ?? true).then((isKept) => isKept && tellKept());
}

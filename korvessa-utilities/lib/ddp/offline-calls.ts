import { reportErrorsOf } from "korvessa-platform/client/callbacks";
import type { CallCallback } from "korvessa-platform/client/calls";
import { findCollection } from "korvessa-platform/collection/registry";
import { stringify } from "korvessa-platform/ejson";
import { Dependency } from "korvessa-platform/reactivity/computation";
import { logOffline } from "korvessa-utilities/common/logs/offline";
import { memberOf, textOf, textsIn } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { lineOf, type MethodsStore } from "korvessa-utilities/lib/ddp/methods-store";

/** An equal call right after another, within so many whole seconds, is taken for the same one. */
const SAME_WITHIN = 2;

const SECOND = 1000;

/** What a page hears of a call that it has made and the device has kept. */
type Listener = Readonly<{
  /** The page shows the call as done. This is what the method answers here. */
  onShown?: (result: unknown) => void;
  onAnswer?: CallCallback;
  /** Whoever hears the answer tells the user of a refusal. */
  tellsRefusal?: boolean | undefined;
}>;

/** By the key under which the device has the call. */
const listeners = new Map<string, readonly Listener[]>();
const awaited = new Dependency();

const listen = (key: string, listener: Listener): void =>
  void listeners.set(key, [...(listeners.get(key) ?? []), listener]);

/** For a page that was loaded after the call: hears what the server says to its copy. */
export const onLaterAnswer = (key: string, onAnswer: CallCallback): void => listen(key, { onAnswer });

/** Changes when somebody waits for what only the device can ask for now. A reactive source. */
export const followAwaitedCalls = (): boolean => awaited.depend();

export function tellShown(key: string, result: unknown): void {
  for (const { onShown } of listeners.get(key) ?? []) reportErrorsOf(onShown, result);
}

/**
 * Tells those who have made the call what the server has said to its copy. Answers whether one of them tells the user of a
 * refusal.
 */
export function tellAnswer(key: string, error: unknown, result?: unknown): boolean {
  const told = listeners.get(key) ?? [];
  listeners.delete(key);
  for (const { onAnswer } of told) reportErrorsOf(onAnswer, error, result);
  return told.some(({ tellsRefusal }) => tellsRefusal);
}

/** In which lines the calls stand that this page has left to the device, by their keys. */
const lines = new Map<string, string>();

export const standInLine = (key: string, line: string): void => void lines.set(key, line);

export function leaveLine(key: string): void {
  lines.delete(key);
  if (latest?.call.key === key) latest = undefined;
}

/**
 * Whether the device has still to make something of this line that was done before, in this page, an earlier one or another
 * tab. What is done next stands behind it: sent past it, it would be undone by it.
 */
export const hasCallsBefore = (store: MethodsStore, line: string): boolean =>
  [...lines.values()].includes(line) || store.waiting(line).some((key) => !isOnConnection(key));

/** Calls that the device has only for another page: this one's connection has them, and keeps their order. */
const onConnection = new Set<string>();
export const isOnConnection = (key: string): boolean => onConnection.has(key);

/** Calls that this page has shown before it lost its connection. To show them again would take a toggle back. */
const shownHere = new Set<string>();
export const isShownHere = (key: string): boolean => shownHere.has(key);

type Call = Readonly<{
  key: string;
  methodName: string;
  args: object;
  isToggle?: boolean | undefined;
  /** Milliseconds since 1970. It may be kept later than it was made. */
  madeAt: number;
  caller: string | null;
  isUnnoticed?: boolean | undefined;
  /** The page's connection has it. The device makes it only when that has failed. */
  isOnConnection?: boolean | undefined;
  /** It has been sent over a connection, and the page shows it. */
  isShown?: boolean | undefined;
  /** The page may be about to end: it is written without a look at the others. */
  isHurried?: boolean | undefined;
}>;

type Kept = Readonly<{ call: Call; terms: string; keptAs: Promise<string | undefined> }>;

/**
 * What was kept last and waits. Only that can be the same call: what was done since may have taken an earlier one back. The
 * device itself may still be writing it.
 */
let latest: Kept | undefined;

function sessionNameIn(args: object): string | undefined {
  const [first] = textsIn(memberOf(args, "meetingIds"));
  const id = textOf(memberOf(args, "changes"), "meetingId") ?? textOf(args, "meetingId") ?? first;
  return id && textOf(findCollection(COLLECTIONS_NAMES.MEETINGS)?.findOne(id), "name");
}

const isSame = (one: Call, { call: other }: Kept): boolean =>
  !one.isToggle &&
  !one.isHurried &&
  other.methodName === one.methodName &&
  Math.abs(Math.trunc((one.madeAt - other.madeAt) / SECOND)) <= SAME_WITHIN;

/** A call on its way, with its copy on the device. */
export class OfflineCall {
  /** The key of the copy, which may be that of an equal call; nothing when the device cannot keep it. */
  readonly #keptAs: Promise<string | undefined>;

  constructor(
    readonly store: MethodsStore,
    readonly call: Call,
  ) {
    if (call.isShown) shownHere.add(call.key);
    if (call.isOnConnection) onConnection.add(call.key);
    const terms = stringify(call.args);
    const same = latest?.terms === terms && isSame(call, latest) ? latest : undefined;
    this.#keptAs = this.#keep(terms, same);
    if (!same && call.madeAt >= (latest?.call.madeAt ?? 0)) latest = { call, terms, keptAs: this.#keptAs };
  }

  async #keep(terms: string, same: Kept | undefined): Promise<string | undefined> {
    const { key, methodName, madeAt: methodDate, caller, isUnnoticed } = this.call;
    try {
      const keptAs = await same?.keptAs;
      if (keptAs !== undefined) {
        leaveLine(key);
        logOffline(`NOT saving method: ${methodName} for offline sync, because we found an duplicate`);
        return keptAs;
      }
      logOffline(`Saving method: ${methodName} for offline sync`);
      const sessionName = sessionNameIn(this.call.args);
      const call = { methodName, terms, methodDate, userId: caller, ...(sessionName && { sessionName }) };
      await this.store.setItem(key, isUnnoticed ? { ...call, isUnnoticed } : call);
      return key;
    } catch (error) {
      leaveLine(key);
      console.error(`The call ${methodName} could not be kept on the device:`, error);
      return undefined;
    }
  }

  /** The server has answered: the copy has nothing left to do, also when it is stored only now. */
  async answered(): Promise<void> {
    const { key } = this.call;
    listeners.delete(key);
    shownHere.delete(key);
    onConnection.delete(key);
    leaveLine(key);
    if ((await this.#keptAs) === key) await this.store.removeItem(key);
  }

  /** Whether the device will make the call again when the connection is back. */
  isKept = async (): Promise<boolean> => (await this.#keptAs) !== undefined;

  /** The page may turn out to be offline after the call. Then it shows what waits. */
  onShown(onShown: (result: unknown) => void): void {
    listen(this.call.key, { onShown });
  }

  /** Hears what the server says to the copy, as long as the page is there. Answers false when there is no copy. */
  async onAnswer(onAnswer: CallCallback, tellsRefusal?: boolean): Promise<boolean> {
    const key = await this.#keptAs;
    onConnection.delete(this.call.key);
    if (key === undefined) return false;
    const { caller, methodName, args } = this.call;
    standInLine(key, lineOf(caller, methodName, args));
    listen(key, { onAnswer, tellsRefusal });
    awaited.changed();
    return true;
  }
}

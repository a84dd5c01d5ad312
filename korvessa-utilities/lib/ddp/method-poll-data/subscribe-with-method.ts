import { defaultConnection } from "korvessa-platform/client/default";
import { stringify } from "korvessa-platform/ejson";
import { Dependency } from "korvessa-platform/reactivity/computation";
import { ReactiveVariable } from "korvessa-platform/reactivity/variable";
import { _console } from "korvessa-utilities/common/console";
import { call } from "korvessa-utilities/lib/ddp/call";
import { Kept, KeptCache } from "korvessa-utilities/lib/ddp/kept";
import { receive } from "korvessa-utilities/lib/ddp/method-poll-data/received";
import Subscriber from "korvessa-utilities/lib/ddp/subscriber";
import { withScope } from "korvessa-utilities/lib/scope/client-scope";

export type FetchCallbacks = Readonly<{
  onError?: ((methodName: string, error: unknown) => void) | undefined;
  onReady?: (() => void) | undefined;
}>;

export type FetchHandle = Readonly<{
  hash: string;
  /** True once there is an answer; an older one will do while it is fetched anew. A reactive source. */
  ready(): boolean;
  stop(): void;
  stopNow(): void;
}>;

/** What has been answered before is still where screens read it. */
const answered = new Set<string>();

/** One answer, fetched for all who ask for the same. */
class Fetched extends Kept {
  readonly #isReady: ReactiveVariable<boolean>;
  #waiting: FetchCallbacks[] | undefined = [];

  constructor(hash: string, cache: KeptCache<Kept>, methodName: string, terms: object) {
    super(hash, cache);
    this.#isReady = new ReactiveVariable(answered.has(hash));
    const answer = (error: unknown, result: unknown): void => {
      const waiting = this.#waiting ?? [];
      this.#waiting = undefined;
      if (error === undefined) {
        receive(methodName, terms, result);
        answered.add(hash);
        this.#isReady.set(true);
        for (const { onReady } of waiting) onReady?.();
        return;
      }
      this.forget();
      _console.error(`Error in method ${methodName}:`, error);
      for (const { onError } of waiting) onError?.(methodName, error);
    };
    call(methodName, terms, answer, undefined, { isRead: true, queueIfOffline: false });
  }

  ready = (): boolean => this.#isReady.get();

  tell(waiting: FetchCallbacks): void {
    if (this.#waiting) this.#waiting.push(waiting);
    else waiting.onReady?.();
  }

  protected override end(): void {}
}

const cache = new KeptCache<Fetched>();

/** Makes those ask again who asked inside a computation, by method. */
const outdated = new Map<string, Dependency>();

function outdatedBy(methodName: string): Dependency {
  const present = outdated.get(methodName) ?? new Dependency();
  outdated.set(methodName, present);
  return present;
}

const hashOf = (methodName: string, terms: object): string => stringify([methodName, terms]);

/** Fetches data by calling a method instead of subscribing. Whoever asks for the same shares the answer. */
export function subscribeMethod(
  methodName: string,
  terms: object = {},
  callbacks: FetchCallbacks = {},
): FetchHandle {
  const scoped = withScope(terms);
  const hash = hashOf(methodName, scoped);
  outdatedBy(methodName).depend();
  const fetched = (cache.entries[hash] ??= new Fetched(hash, cache, methodName, scoped));
  fetched.tell(callbacks);
  const stop = fetched.use({});
  return { hash, ready: fetched.ready, stop, stopNow: () => fetched.stopNow() };
}

/** The same in the form of a subscriber. */
export const subscribeMethodWithSubscriber = (methodName: string, terms: object = {}): Subscriber =>
  new Subscriber().addSubscription(subscribeMethod(methodName, terms));

/** The next one who asks for this gets a fresh answer. */
export const invalidateMethod = (methodName: string, terms: object = {}): void =>
  cache.entries[hashOf(methodName, withScope(terms))]?.forget();

/** Answers that change without a word from the server are fetched anew when the connection was lost. */
export function invalidateMethodsWhenReconnecting(methodNames: readonly string[]): () => void {
  return defaultConnection().onReconnect(() => {
    for (const [hash, fetched] of Object.entries(cache.entries))
      if (methodNames.some((name) => hash.startsWith(`[${JSON.stringify(name)},`))) fetched.forget();
    for (const name of methodNames) outdatedBy(name).changed();
  });
}

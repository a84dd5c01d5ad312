import { currentComputation } from "korvessa-platform/reactivity/computation";
import {
  SUBSCRIBE_CACHE_LIMIT,
  SUBSCRIBE_DEFAULT_EXPIRES,
  SUBSCRIBE_NEVER_EXPIRES,
} from "korvessa-utilities/constants/performance";

const MINUTE = 60_000;

/** A page that is drawn again lets go of all that it has asked for, and asks anew part by part within this time. */
const DRAWING = 5000;

export type KeepOptions = Readonly<{
  /** Minutes after the last user has left; the default without one. */
  expireTime?: number | null | undefined;
  /** The user stays when the computation in which they came ends. */
  skipAutoStop?: boolean | undefined;
}>;

/**
 * Something that costs a question to the server and is kept for a while when nobody uses it any more: the next
 * screen often asks for the same.
 */
export abstract class Kept {
  readonly #users = new Set<object>();
  #minutes = 0;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    readonly hash: string,
    readonly cache: KeptCache<Kept>,
  ) {}

  protected abstract end(): void;

  get isUnused(): boolean {
    return this.#users.size === 0 && this.#minutes !== Infinity;
  }

  /** Answers the function by which the user leaves. Inside a computation they also leave with its present run. */
  use({ expireTime, skipAutoStop }: KeepOptions): () => void {
    clearTimeout(this.#timer);
    const minutes = expireTime ?? SUBSCRIBE_DEFAULT_EXPIRES;
    this.#minutes = Math.max(this.#minutes, minutes === SUBSCRIBE_NEVER_EXPIRES ? Infinity : minutes);
    const user = {};
    this.#users.add(user);
    const leave = (): void => {
      if (this.#users.delete(user) && this.#users.size === 0) this.#wait();
    };
    if (!skipAutoStop) currentComputation()?.onInvalidate(leave);
    return leave;
  }

  #wait(): void {
    if (this.#minutes === Infinity || this.cache.entries[this.hash] !== this) return;
    this.#timer = setTimeout(() => this.stopNow(), this.#minutes * MINUTE);
    this.cache.hasLost(this);
  }

  /** Ends it for everybody. */
  stopNow(): void {
    this.forget();
    this.end();
  }

  /** The next one who asks gets another one. */
  forget(): void {
    clearTimeout(this.#timer);
    if (this.cache.entries[this.hash] === this) delete this.cache.entries[this.hash];
  }
}

/** What is kept, by the text that tells one question from another. */
export class KeptCache<Entry extends Kept> {
  readonly entries: Record<string, Entry> = {};
  #timer: ReturnType<typeof setTimeout> | undefined;

  /** The last user has left, perhaps only until they are drawn again. */
  hasLost(entry: Entry): void {
    delete this.entries[entry.hash];
    this.entries[entry.hash] = entry;
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => this.#limit(), DRAWING);
  }

  /** Those that were left first go first. */
  #limit(): void {
    const unused = Object.values(this.entries).filter(({ isUnused }) => isUnused);
    for (const entry of unused.slice(0, Math.max(0, unused.length - SUBSCRIBE_CACHE_LIMIT))) entry.stopNow();
  }
}

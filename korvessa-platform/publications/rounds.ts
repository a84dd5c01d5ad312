import type { Feed } from "korvessa-platform/publications/feed";
import type { Reader } from "korvessa-platform/publications/reader";
import { postponedCalls, runInTurn } from "korvessa-platform/turns";

/** A crowd is told in parts, between which others get their turn. */
const TOLD_AT_ONCE = 100;

/** What so many read is told in rounds: one message for all that has happened meanwhile costs them and us the least. */
export const MANY = 200;

/** So much of the time is spent on rounds at most. The rest is left for calls. */
const SHARE = 0.4;

/** For a crowd even the first round waits a moment: what follows from a change, as a list's order does, goes with it. */
const CROWD = 2000;
const MOMENT = 10;

/** In milliseconds, from one round for a crowd to the next. Each of several servers tells its part of them quickly, and nobody reads faster. */
const CROWDS_PAUSE = 250;

/** When a round has kept so many calls waiting, the next one comes this much later, in milliseconds. */
const MANY_CALLS = 10;
const LONG_PAUSE = 700;

/** What is told, and how. */
export type Telling<News> = Readonly<{
  /** Whose readers have to hear the news. */
  feedsOf(news: News): Iterable<Feed>;
  /** Changes are counted; readers know up to which one they have heard of all. */
  lastChange(): number;
  /** Tells a reader all that has happened until now. */
  tell(reader: Reader): void;
  /** All readers have heard of the changes up to a number. */
  told(news: News, until: number): void;
}>;

/** Decides when readers are told: few at once, and many in rounds. */
export class Rounds<News> {
  /** What many hear, until the next round begins. */
  #forMany: News[] = [];
  #isAwaited = false;
  #next = 0;

  constructor(readonly telling: Telling<News>) {}

  /** Has the readers told when all feeds have taken the change. */
  announce(news: News): void {
    let tellSome: (() => boolean) | undefined;
    runInTurn(() => {
      if (tellSome) return tellSome();
      let readers = 0;
      for (const feed of this.telling.feedsOf(news)) readers += feed.readers.size;
      if (readers < MANY) return (tellSome = this.#round([news]))();
      this.#forMany.push(news);
      this.#await(readers < CROWD ? 0 : MOMENT);
      return false;
    });
  }

  #await(moment: number): void {
    if (this.#isAwaited || this.#forMany.length === 0) return;
    this.#isAwaited = true;
    const pause = Math.max(moment, this.#next - performance.now());
    if (pause > 0) setTimeout(() => this.#begin(), pause);
    else this.#begin();
  }

  #begin(): void {
    const [start, postponed] = [performance.now(), postponedCalls()];
    const news = this.#forMany;
    this.#forMany = [];
    const tellSome = this.#round(news, (spent, told) => {
      const areCallsWaiting = postponedCalls() - postponed > MANY_CALLS;
      const least = told < CROWD ? 0 : CROWDS_PAUSE;
      this.#next = start + Math.max(spent / SHARE, areCallsWaiting ? LONG_PAUSE : least);
      this.#isAwaited = false;
      this.#await(MOMENT);
    });
    runInTurn(tellSome);
  }

  /**
   * Tells all readers of some news what has happened until then: some of them with each call, until it answers false.
   * In the end it says how many milliseconds that took, and how many it has told.
   */
  #round(news: readonly News[], ended?: (spent: number, told: number) => void): () => boolean {
    const until = this.telling.lastChange();
    const audience = this.#readersOf(news);
    let [spent, told] = [0, 0];
    return () => {
      const start = performance.now();
      const part = nextOf(audience, until);
      this.#tellAll(part);
      spent += performance.now() - start;
      told += part.length;
      if (part.length > 0) return true;
      for (const each of news) this.telling.told(each, until);
      ended?.(spent, told);
      return false;
    };
  }

  /** Many others wait for their turn: what goes wrong is reported and passed over. */
  #tellAll(readers: readonly Reader[]): void {
    try {
      for (const reader of readers) this.telling.tell(reader);
    } catch (error) {
      console.error("Some readers could not be told of a change:", error);
    }
  }

  /** Some of them come several times. */
  *#readersOf(news: readonly News[]): Generator<Reader> {
    for (const feed of new Set(news.flatMap((each) => [...this.telling.feedsOf(each)]))) yield* feed.readers;
  }
}

/** The next readers who have not heard of all changes up to a number. */
function nextOf(audience: Generator<Reader>, until: number): readonly Reader[] {
  const part: Reader[] = [];
  while (part.length < TOLD_AT_ONCE) {
    const { done, value } = audience.next();
    if (done) break;
    if (value.told < until) part.push(value);
  }
  return part;
}

import { type Table, isPassing } from "korvessa-platform/collection/table";
import { atomic, currentTables } from "korvessa-platform/collection/tables";
import { afterwards } from "korvessa-platform/afterwards";
import { isServer } from "korvessa-platform/environment";
import { randomId } from "korvessa-platform/random";
import { startup } from "korvessa-platform/startup";
import { othersTurn, postponedCalls } from "korvessa-platform/turns";
import { onStop } from "korvessa-platform/web/stopping";
import { chunk } from "korvessa-vendor/lodash";

type BacklogOptions = Readonly<{
  /** So many in a second are done at once, with the write that they follow. */
  atOnce: number;
  /** In milliseconds: how long the others gather, as long as more come. */
  after: number;
  /** So many are done in one transaction. */
  together: number;
  /** How much of this process's time it takes up. */
  share: number;
  /** In milliseconds: so long it rests while calls have to wait for each other. */
  patience?: number;
}>;

/** Does the work for some documents that concern the same thing. Those that have gone since need none. */
type Work = (about: string, ids: readonly string[]) => void;

const SECOND = 1000;

/** For so long all is done together after other servers have written about the same things at the same time. */
const CROWDED = 10 * SECOND;
/** Then each of them gathers for so many times longer: every write has the others read anew what it has changed. */
const LONGER = 2;

/** What waits for longer was left by a process that has ended. */
const LEFT_AFTER = 60 * SECOND;

const INDEXES = { value: [["by"], ["about"], ["at"]] } as const;

/** Each process does its own: several that took the same work would only hold each other up. */
const PROCESS = randomId();

/**
 * Work that follows from a write and that nobody waits for. Usually it is done with the write. When hundreds come within
 * a second, or others are faster to write about the same things, it is only noted with it, and done for many together: so
 * each of them is answered sooner. What a process leaves behind others finish.
 */
export class Backlog {
  #second = -Infinity;
  #count = 0;
  #crowdedUntil = -Infinity;
  #isNew = false;
  #isGoingOn = false;
  #isStopped = false;

  constructor(
    readonly name: string,
    readonly work: Work,
    readonly options: BacklogOptions,
  ) {
    if (!isServer) return;
    startup(() => {
      onStop(`the backlog of ${name}`, () => void (this.#isStopped = true));
      this.#isNew = true;
      this.#goOn();
    });
  }

  get #table(): Table {
    return currentTables().open(`backlog.${this.name}`, INDEXES);
  }

  get #isCrowded(): boolean {
    return performance.now() < this.#crowdedUntil;
  }

  /** How long it gathers. */
  get #pause(): number {
    const isBusy = this.#count > this.options.atOnce && performance.now() - this.#second <= SECOND;
    if (this.#isCrowded) return LONGER * this.options.after;
    return isBusy ? this.options.after : 0;
  }

  /** A document has been written that concerns something, perhaps together with others. */
  add(id: string, about: string): void {
    const now = performance.now();
    if (now - this.#second > SECOND) [this.#second, this.#count] = [now, 0];
    if (currentTables().isAnew) this.#crowdedUntil = now + CROWDED;
    if (++this.#count <= this.options.atOnce && !this.#isCrowded) {
      this.work(about, [id]);
      return;
    }
    this.#table.insert({ _id: id, about, by: PROCESS, at: new Date() });
    afterwards(() => this.#goOn());
  }

  /** Does what waits about one thing, for who is going to rely on it. */
  settle(about: string): void {
    const ids = this.#table.find({ selector: { about } }).map(({ _id }) => _id);
    if (ids.length > 0) this.#do(about, ids);
  }

  #do(about: string, ids: readonly string[]): void {
    this.#table.remove({ _id: { $in: ids } });
    this.work(about, ids);
  }

  #goOn(): void {
    if (this.#isGoingOn) return;
    this.#isGoingOn = true;
    this.#doAll().catch((error: unknown) => console.error(`The backlog of ${this.name} has to wait:`, error));
  }

  async #doAll(): Promise<void> {
    const { after, share, together } = this.options;
    try {
      let pause = Math.max(after, this.#pause);
      for (let most = together; ;) {
        await this.#rest(pause);
        if (this.#isStopped) return;
        const start = performance.now();
        try {
          if (!atomic(() => this.#doSome(most), { mayRepeat: true }) && !(await this.#takeOver())) return;
          most = together;
          pause = Math.max(this.#pause, (performance.now() - start) * (1 / share - 1));
        } catch (error) {
          // One of them fails each time: it is found by itself, and does not keep the others waiting.
          if (!isPassing(error) && most === 1) this.#dropFirst(error);
          if (!isPassing(error)) most = 1;
          pause = isPassing(error) ? SECOND : after;
        }
      }
    } finally {
      // Whoever adds something from now on begins anew.
      this.#isGoingOn = false;
    }
  }

  async #rest(pause: number): Promise<void> {
    const end = performance.now() + (this.options.patience ?? 0);
    let before: number;
    do {
      before = postponedCalls();
      await new Promise((resolve) => setTimeout(resolve, pause).unref());
    } while (!this.#isStopped && postponedCalls() > before && performance.now() < end);
  }

  #doSome(most: number): boolean {
    const [first] = this.#table.find({ selector: { by: PROCESS }, limit: 1 });
    if (!first) return false;
    const about = String(first["about"]);
    const some = this.#table.find({ selector: { by: PROCESS, about }, limit: most });
    this.#do(
      about,
      some.map(({ _id }) => _id),
    );
    return true;
  }

  /** Takes over what others have left: when this process starts all that is there, later what has waited for long. */
  async #takeOver(): Promise<boolean> {
    const selector = this.#isNew ? {} : { at: { $lt: new Date(Date.now() - LEFT_AFTER) } };
    const left = this.#table.find({ selector, fields: { _id: 1 } }).map(({ _id }) => _id);
    for (const some of chunk(left, this.options.together)) {
      if (this.#isStopped) break;
      this.#table.update({ _id: { $in: some } }, { $set: { by: PROCESS } }, { multi: true });
      // A whole hall may have voted just before the other one ended.
      await othersTurn();
    }
    this.#isNew = false;
    return left.length > 0;
  }

  #dropFirst(error: unknown): void {
    const [first] = this.#table.find({ selector: { by: PROCESS }, limit: 1 });
    if (!first) return;
    this.#table.remove({ _id: first._id });
    console.error(`What follows from ${first._id} was left out of ${this.name}:`, error);
  }
}

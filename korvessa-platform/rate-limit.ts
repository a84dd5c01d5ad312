import type { Table } from "korvessa-platform/collection/table";
import { atomic, currentTables } from "korvessa-platform/collection/tables";
import type { Document } from "korvessa-platform/documents/types";
import { nodeCrypto } from "korvessa-vendor/crypto/node-crypto";

const QUARTER = 15 * 60 * 1000;
const FORGOTTEN_AT_ONCE = 100;

const INDEXES = { value: [["until"]] } as const;
const openCounts = (): Table => currentTables().open("rateLimits", INDEXES);

/**
 * How often something may be done in a quarter of an hour, or another time in milliseconds, which begins when it is first
 * done. A key says who does it: a network address, or a user's id. All processes count together.
 */
export class RateLimit {
  constructor(
    readonly action: string,
    readonly most: number,
    readonly time = QUARTER,
  ) {}

  /** Whether it may be done once more. */
  allows(key: string): boolean {
    return this.#count(key) < this.most;
  }

  /** When it was last counted, in milliseconds since 1970: where it is no longer allowed, since when. */
  countedAt(key: string): number {
    return Number(this.#find(key)?.["at"] ?? 0);
  }

  /** Counts that it is done, once or several times, unless that is no longer allowed. */
  take(key: string, times = 1): boolean {
    return atomic(
      () => {
        const count = this.#count(key);
        if (count + times > this.most) return false;
        const counts = openCounts();
        const at = new Date();
        const begun = count === 0 && { until: new Date(at.getTime() + this.time) };
        const $set = { count: count + times, at, ...begun };
        counts.update({ _id: this.#id(key) }, { $set }, { upsert: true });
        forgetOld(counts);
        return true;
      },
      { mayRepeat: true },
    );
  }

  #count(key: string): number {
    return Number(this.#find(key)?.["count"] ?? 0);
  }

  #find(key: string): Document | undefined {
    const selector = { _id: this.#id(key), until: { $gt: new Date() } };
    return openCounts().find({ selector, limit: 1 })[0];
  }

  #id(key: string): string {
    return nodeCrypto
      .createHash("sha256")
      .update(JSON.stringify([this.action, key]))
      .digest("base64url");
  }
}

const lines = new RateLimit("line in the log", 1);

/** Says in the log who is refused, once in a quarter of an hour: whoever is asked why somebody cannot sign in looks there. */
export function logRefusal(why: string, who: string): void {
  if (lines.take(`${why} ${who}`)) console.warn(`${why}: ${who}`);
}

function forgetOld(counts: Table): void {
  const old = counts.find({ selector: { until: { $lt: new Date() } }, limit: FORGOTTEN_AT_ONCE });
  if (old.length > 0) counts.remove({ _id: { $in: old.map(({ _id }) => _id) } });
}

import type { Table } from "korvessa-platform/collection/table";
import { atomic, currentTables } from "korvessa-platform/collection/tables";
import { nodeCrypto } from "korvessa-vendor/crypto/node-crypto";

const QUARTER = 15 * 60 * 1000;
const FORGOTTEN_AT_ONCE = 100;

const INDEXES = { value: [["until"]] } as const;
const openCounts = (): Table => currentTables().open("rateLimits", INDEXES);

/**
 * How often something may be done in a quarter of an hour. A key says who does it: a network address, or a user's id.
 * All processes count together.
 */
export class RateLimit {
  constructor(
    readonly action: string,
    readonly most: number,
  ) {}

  /** Whether it may be done once more. */
  allows(key: string): boolean {
    const count = openCounts().find({ selector: { _id: this.#window(key)._id }, limit: 1 })[0]?.["count"];
    return typeof count !== "number" || count < this.most;
  }

  /** Counts that it is done, unless that is no longer allowed. */
  take(key: string): boolean {
    return atomic(
      () => {
        if (!this.allows(key)) return false;
        const counts = openCounts();
        const { _id, until } = this.#window(key);
        counts.update({ _id }, { $inc: { count: 1 }, $set: { until } }, { upsert: true });
        forgetOld(counts);
        return true;
      },
      { mayRepeat: true },
    );
  }

  #window(key: string): Readonly<{ _id: string; until: Date }> {
    const until = new Date((Math.floor(Date.now() / QUARTER) + 1) * QUARTER);
    const name = JSON.stringify([this.action, key, until]);
    return { _id: nodeCrypto.createHash("sha256").update(name).digest("base64url"), until };
  }
}

function forgetOld(counts: Table): void {
  const old = counts.find({ selector: { until: { $lt: new Date() } }, limit: FORGOTTEN_AT_ONCE });
  if (old.length > 0) counts.remove({ _id: { $in: old.map(({ _id }) => _id) } });
}

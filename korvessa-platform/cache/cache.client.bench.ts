/*
 * Times how long a cache takes to bring an observed, sorted list up to date after one message, as
 * a fraction of the time for selecting that list in a second cache. The second cache has the same
 * start but no observer and no changes. The median of all rounds keeps single slow ones from
 * deciding the result.
 */
import { Cache } from "korvessa-platform/cache/cache";
import type { Query } from "korvessa-platform/collection/table";
import { median } from "korvessa-platform/testing/measuring";

const DOCUMENTS = 5000;
const ROUNDS = 200;

const LIST: Query = { selector: { communityId: "c1", isHidden: { $ne: true } }, sort: { name: 1 } };

function fill(): Cache {
  const cache = new Cache();
  const replica = cache.replica("people");
  replica.begin(DOCUMENTS, false);
  for (let number = 0; number < DOCUMENTS; number++) {
    // 7919 and 5000 share no divisor, so the names are all different but out of order: `p1`
    // becomes "Person 2919", `p2` "Person 838".
    const name = `Person ${(number * 7919) % DOCUMENTS}`;
    replica.message({ msg: "added", id: `p${number}`, fields: { communityId: "c1", name, visits: 0 } });
  }
  replica.end();
  return cache;
}

/** What the server sends moves a person within a list that is on the screen; beside it the list is made anew. */
function measure(): number {
  const cache = fill();
  const replica = cache.replica("people");
  const other = fill().open("people");
  let heard = 0;
  const hear = () => {
    heard++;
  };
  cache.open("people").observe(LIST, { changed: hear });
  const ratios: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    const start = performance.now();
    replica.begin(1, false);
    // `visits` makes every round a real change: in round 0 `p0` is called "Person 0" already, and
    // the name alone would alter nothing.
    replica.message({
      msg: "changed",
      id: `p${round}`,
      fields: { name: `Person ${round * 17}`, visits: round + 1 },
    });
    replica.end();
    const middle = performance.now();
    const found = other.select(LIST);
    ratios.push((middle - start) / (performance.now() - middle));
    if (heard !== round + 1 || found.length !== DOCUMENTS)
      throw new Error("The list is not the one that is meant");
  }
  return median(ratios);
}

export const benches = [
  {
    name: "browser cache: one change in a live list of 5,000 ÷ running the query again",
    goal: 0.05,
    atMost: true,
    measure,
  },
];

/** The middle one: what a benchmark answers of many turns, so that a busy moment of the machine does not count. */
export const median = (values: readonly number[]): number =>
  values.toSorted((one, other) => one - other)[values.length >> 1] ?? Number.NaN;

/**
 * The milliseconds that a piece of work takes by itself: the best of a few runs, since whatever else the machine does
 * only adds to them. It looks no further once a run took less than `enough`.
 */
export function shortest(work: () => void, enough: number): number {
  let best = Infinity;
  for (let run = 0; run < 10 && best >= enough; run++) {
    const start = performance.now();
    work();
    best = Math.min(best, performance.now() - start);
  }
  return best;
}

/** Chance that repeats itself: tests with the same seed see the same. */
export function seeded(seed: number) {
  let state = seed;
  const next = (): number => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return state / 2 ** 32;
  };
  const below = (limit: number): number => Math.floor(next() * limit);
  function pick<Element>(list: readonly Element[]): Element {
    const element = list[below(list.length)];
    if (element === undefined) throw new RangeError("There is nothing to pick from");
    return element;
  }
  return { below, pick, chance: (probability: number): boolean => next() < probability };
}

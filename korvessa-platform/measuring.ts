/** The middle one: what a benchmark answers of many turns, so that a busy moment of the machine does not count. */
export const median = (values: readonly number[]): number =>
  values.toSorted((one, other) => one - other)[values.length >> 1] ?? Number.NaN;

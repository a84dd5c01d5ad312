const OWNER_LENGTH = 12;

/** Ids have no 0 and no 1, which are taken for letters. */
const digitsOf = (index: number): string =>
  index
    .toString(8)
    .padStart(4, "0")
    .replace(/\d/g, (digit) => String(Number(digit) + 2));

/**
 * The ids of the samples of one kind that belong to a community or a label set. They are the same each time, so that
 * a job that runs again knows what it has made.
 */
export const sampleIds = (ownerId: string, kind: string, count = 0): string[] =>
  Array.from({ length: count }, (_, index) => ownerId.slice(0, OWNER_LENGTH) + kind + digitsOf(index));

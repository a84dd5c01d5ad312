/** In milliseconds. Registration systems take minutes for a large event. */
export const PATIENCE = 300_000;

/** In bytes. */
export const LARGEST_ANSWER = 200 * 1024 * 1024;

/** In milliseconds. */
const NOTICEABLE = 500;

let sum = 0;

/**
 * For how long this process has stood still altogether since its database was away, or busy with what others write: no fault
 * of anybody whom it serves.
 */
export const standstill = (): number => sum;

export function noteWait(milliseconds: number): void {
  if (milliseconds >= NOTICEABLE) sum += milliseconds;
}

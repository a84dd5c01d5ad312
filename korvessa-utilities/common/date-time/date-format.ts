/** A date's pattern where the month comes first, and everywhere else. */
export type DatePattern = Readonly<{ usFormat: string; format: string }>;

/**
 * Both sides are always given, so callers choose by the reader's setting without exceptions.
 */
export const LONG: DatePattern = { usFormat: "MMMM D", format: "D MMMM" };
export const LONG_YEAR: DatePattern = { usFormat: "MMMM D, YYYY", format: "D MMMM, YYYY" };
export const SHORT: DatePattern = { usFormat: "MMM D", format: "D MMM" };
export const LONG_WEEKDAY: DatePattern = { usFormat: "dddd, MMMM D", format: "dddd, D MMMM" };
export const SHORT_WEEKDAY: DatePattern = { usFormat: "ddd, MMM D", format: "ddd, D MMM" };
export const WEEKDAY_ONLY: DatePattern = { usFormat: "ddd", format: "ddd" };
export const MONTH: DatePattern = { usFormat: "MMMM YYYY", format: "MMMM YYYY" };
/**
 * The result does not show which side was used: 4 March is 03/04/2025 on one and 04/03/2025 on the
 * other.
 */
export const STANDARD: DatePattern = { usFormat: "MM/DD/YYYY", format: "DD/MM/YYYY" };

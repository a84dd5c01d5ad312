import type { Moment } from "korvessa-utilities/common/dates";

/** Asked by its method: pages that have no dates do without the library. */
const isMoment = (value: unknown): value is Moment =>
  typeof value === "object" && value !== null && "toDate" in value && typeof value.toDate === "function";

/** A moment as the date of the same instant; any other value as it is. */
export const toDate = (value: unknown): unknown => (isMoment(value) ? value.toDate() : value);

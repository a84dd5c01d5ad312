import moment from "korvessa-utilities/common/dates";

/** A moment as the date of the same instant; any other value as it is. */
export const toDate = (value: unknown): unknown => (moment.isMoment(value) ? value.toDate() : value);

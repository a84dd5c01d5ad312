import moment from "korvessa-utilities/common/dates";

const STEP = 5 * 60_000;

/** A time so many minutes from now, in steps of five minutes as programmes have them. */
export const fromNow = (minutes: number): Date =>
  new Date(Math.floor(moment().add(minutes, "minutes").valueOf() / STEP) * STEP);

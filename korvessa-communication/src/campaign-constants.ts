/*
 * Gathers the constants that campaigns are described with: some are passed on from shared tables
 * under names of their own, the others are defined here.
 */
import { selfNamed, table } from "korvessa-utilities/constants/table";

export { CAMPAIGN_SCHEDULE as SCHEDULE_REPEAT_TYPES } from "korvessa-utilities/constants/communication/campaign-schedule";
export { CAMPAIGN_STATUS } from "korvessa-utilities/constants/communication/campaign-status";
export { CONTENT_TYPE as CAMPAIGN_CONTENT_TYPE } from "korvessa-utilities/constants/communication/content-type";
export { MODALITY as CAMPAIGN_MODALITY } from "korvessa-utilities/constants/communication/modality";

export const CAMPAIGN_SEND_TYPE = selfNamed("SEND_NOW", "SCHEDULED");

/**
 * The values do double duty: they are also the keys of `WEEKDAY_RRULE_MAP`. That table is
 * therefore read with "Monday", which gives "MO", and not with "MONDAY"; changing a value here
 * changes the key there.
 */
export const WEEKDAYS = table({
  MONDAY: "Monday",
  TUESDAY: "Tuesday",
  WEDNESDAY: "Wednesday",
  THURSDAY: "Thursday",
  FRIDAY: "Friday",
  SATURDAY: "Saturday",
  SUNDAY: "Sunday",
});

/** Weekdays as recurrence rules name them. */
export const WEEKDAY_RRULE_MAP = table({
  [WEEKDAYS.SUNDAY]: "SU",
  [WEEKDAYS.MONDAY]: "MO",
  [WEEKDAYS.TUESDAY]: "TU",
  [WEEKDAYS.WEDNESDAY]: "WE",
  [WEEKDAYS.THURSDAY]: "TH",
  [WEEKDAYS.FRIDAY]: "FR",
  [WEEKDAYS.SATURDAY]: "SA",
});

/** Whom an installation's e-mails reach: everybody, the platform's own staff, or nobody. */
export const EMAIL_BEHAVIOR = selfNamed("SEND_TO_ALL", "SEND_TO_KORVESSA", "NO_SEND");

import { schema } from "korvessa-platform/schema/schema";
import { localizedDateTime, timeZone } from "korvessa-schema/types/helpers";
import { number } from "korvessa-schema/types/optional";
import { CAMPAIGN_SCHEDULE } from "korvessa-utilities/constants/communication/campaign-schedule";
import { valuesOf } from "korvessa-utilities/constants/table";

const WEEK_DAYS = ["Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"] as const;

const zone = { optional: true, virtual: true } as const;

/** When a campaign is sent: once at its start, or again and again until its end. */
const schedule = schema({
  repeats: { type: String, allowedValues: valuesOf(CAMPAIGN_SCHEDULE) },
  /** Every so many hours, days or months. */
  frequency: number,
  weekDays: { type: Array, optional: true },
  "weekDays.$": { type: String, allowedValues: WEEK_DAYS },
  dateOfMonth: number,
})
  .extend(localizedDateTime("startDate", { timeZoneFieldName: "_startDateTimeZone" }))
  .extend(localizedDateTime("endDate", { timeZoneFieldName: "_endDateTimeZone", optional: true }))
  .extend(timeZone("_startDateTimeZone", zone))
  .extend(timeZone("_endDateTimeZone", zone));

export default schedule;

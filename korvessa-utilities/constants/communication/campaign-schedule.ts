import { table } from "../table";

/** How often a scheduled campaign is sent again. */
export const CAMPAIGN_SCHEDULE = table({
  NONE: "None",
  HOURLY: "Hourly",
  DAILY: "Daily",
  WEEKLY: "Weekly",
  MONTHLY: "Monthly",
});

/** How forms hold a date and a time as two texts. */
export const DATE_FORMAT = "MM/DD/YYYY";
export const TIME_FORMAT = "h:mm A";

export const MONTH_DATE_US = "MMM D";
export const MONTH_DATE_WORLD = "D MMM";

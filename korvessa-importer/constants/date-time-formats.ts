/**
 * How the date columns of each source's records are written. An adapter writes them in the format that its
 * integration names, since the import reads them in it.
 */
export const AIEVOLUTION_DATE_TIME_FORMAT = "YYYY-MM-DDTHH:mm:ssZ";
/** The service gives days and times apart; they are written one after the other. */
export const AVENTRI_DATE_TIME_FORMAT = "YYYY-MM-DDHH:mm:ss";
export const BIZZABO_DATE_TIME_FORMAT = "YYYY-MM-DDTHH:mm:ssZ";
export const CADMIUM_DATE_TIME_FORMAT = "MM/DD/YYYY HH:mm:ss";
export const CERTAIN_DATE_TIME_FORMAT = "YYYY-MM-DD HH:mm:ss";
export const ESHOW_DATE_TIME_FORMAT = "MM/DD/YYYY HH:mm:ss";
export const HUBB_DATE_TIME_FORMAT = "YYYY-MM-DDTHH:mm:ss";
export const JIFFLENOW_DATE_TIME_FORMAT = "YYYY-MM-DDTHH:mm:ssZ";
export const FAKE_DATE_TIME_FORMAT = "MM/DD/YYYY HH:mm";
export const MARKETO_DATE_TIME_FORMAT = "MM/DD/YYYY hh:mm A";
export const MICROSOFT_DATE_TIME_FORMAT = "YYYY-MM-DDTHH:mm:ssZ";

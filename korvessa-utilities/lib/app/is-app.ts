import { settings } from "korvessa-platform/settings";

/** Whether this process serves the attendee app, or is it. */
export const isApp = Boolean(settings.public["isApp"]);

/** Whether this process is the API server. */
export const isApi = Boolean(settings.public["isApi"]);

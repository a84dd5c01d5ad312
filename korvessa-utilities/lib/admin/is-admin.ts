import { settings } from "korvessa-platform/settings";

/** Whether this process serves the admin site, or is it. */
export const isAdmin = Boolean(settings.public["isAdmin"]);

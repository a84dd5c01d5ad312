import { table } from "../table";

/** The tabs of the admin site's screen for phone apps. */
export const TABS = table({ URLS: "urls", ANDROID: "Android", IOS: "iOS", LOG: "logs" });

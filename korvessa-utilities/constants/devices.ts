import { table } from "./table";

/** The devices to which a widget can be restricted. */
const DEVICES = table({ MOBILE: "mobile", LAPTOP: "laptop" });
export default DEVICES;

export const PREVIEW_MODES = table({ DESKTOP: "desktop", MOBILE: "mobile" });

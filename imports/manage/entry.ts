import { applySettings } from "imports/startup/server/apply-settings";

/** `npm run manage -- …`. As for a server, the settings have to be there before anything else is imported. */
applySettings(process.env, { isServing: false });
await import("imports/manage/main");

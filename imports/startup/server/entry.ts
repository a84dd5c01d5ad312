import { applySettings } from "imports/startup/server/apply-settings";

/** The first thing that a server process runs. The program itself is imported only once the settings are there. */
applySettings(process.env);
await import("imports/startup/server/main");

import { readSettings } from "imports/startup/server/read-settings";

/**
 * The first thing that a server process runs. Modules read settings while they load, so the program itself is
 * imported only once the settings are there.
 */
globalThis.korvessaSettings = readSettings(process.env);
await import("imports/startup/server/main");

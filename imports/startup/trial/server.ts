import { readSettings } from "imports/startup/server/read-settings";

globalThis.korvessaSettings = readSettings(process.env);
await import("imports/startup/trial/publish-notes");
await import("imports/startup/server/main");

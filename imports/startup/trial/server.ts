/*
 * Imports dynamically, because static imports would load before the settings are applied.
 */
import { applySettings } from "imports/startup/server/apply-settings";

applySettings(process.env);
await import("imports/startup/trial/publish-notes");
await import("imports/startup/server/main");

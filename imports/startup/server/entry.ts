import { applySettings } from "imports/startup/server/apply-settings";
import { begin } from "imports/startup/server/explain-failure";

/** The first thing that a server process runs. The program itself is imported only once the settings are there. */
await begin(() => {
  applySettings(process.env);
  return import("imports/startup/server/main");
});

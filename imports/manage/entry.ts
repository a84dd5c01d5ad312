import { applySettings } from "imports/startup/server/apply-settings";
import { begin } from "imports/startup/server/explain-failure";

/** `npm run manage -- …`. As for a server, the settings have to be there before anything else is imported. */
await begin(() => {
  applySettings(process.env, { isServing: false });
  return import("imports/manage/main");
});

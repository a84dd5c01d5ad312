import { begin } from "imports/startup/server/explain-failure";
import { readSettings } from "imports/startup/server/read-settings";

/** `node dist/server/phone.js FOLDER` writes the phone app for the installation whose `SETTINGS` these are. */
await begin(async () => {
  const [, , folder] = process.argv;
  if (!folder) throw new Error("Name the folder into which the phone app is to be written");
  globalThis.korvessaSettings = readSettings({ ...process.env, ROLE: "app" }, { isServing: false });
  const { writePhoneApp } = await import("imports/startup/phone/write-phone-app");
  writePhoneApp({ clientFolder: process.env["CLIENT_DIR"] ?? "dist/client", folder });
});

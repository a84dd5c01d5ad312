import { setting, settings } from "korvessa-platform/settings";

const version = setting("version", settings.public);

/** The application's version: the public setting `version`, which the server takes from the build. */
export const appVersion = typeof version === "string" ? version : "development";

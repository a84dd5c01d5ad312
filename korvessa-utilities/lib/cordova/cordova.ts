import { isCordova as isInsideShell } from "korvessa-platform/environment";
import { setting, settings } from "korvessa-platform/settings";
import { _console } from "korvessa-utilities/common/console";
import { isDevelopment } from "korvessa-utilities/constants/environments";
import { table } from "korvessa-utilities/constants/table";

/** Where the phone app opens a link: in the phone's own browser, or in the browser inside the app. */
export const CORDOVA_BROWSER_TARGETS = table({ EXTERNAL: "_system", INTERNAL: "_blank" });

/** In development the public setting `domainStrategy.forceCordova` makes any browser behave as the phone app. */
export const isForceCordova = (): boolean =>
  isDevelopment() && Boolean(setting("domainStrategy.forceCordova", settings.public));

export function isCordova(): boolean {
  if (isInsideShell) return true;
  if (!isForceCordova()) return false;
  _console.warn("*** FORCE CORDOVA IS ENABLED ***");
  return true;
}

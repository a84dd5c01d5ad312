/*
 * Reads `theme_color` from the host's `pwa.json` and hands it to the status bar plugin; a missing
 * colour or plugin changes nothing.
 */
import { _console } from "korvessa-utilities/common/console";
import { textOf } from "korvessa-utilities/common/operation";
import { isForceCordova } from "korvessa-utilities/lib/cordova/cordova";
import "korvessa-utilities/lib/cordova/plugins";

/** Gives the phone's status bar the colour of the community. */
export async function setThemeColor(appHost: string): Promise<void> {
  if (isForceCordova() || !("fetch" in globalThis)) return;
  // A failed request and a body that is no JSON both end in the warning, so the caller's promise
  // still resolves.
  try {
    const color = textOf(await (await fetch(`${appHost}/pwa.json`)).json(), "theme_color");
    const bar = globalThis.StatusBar;
    if (!bar || !color) return;
    bar.overlaysWebView(false);
    bar.backgroundColorByHexString(color);
  } catch (error) {
    _console.warn("The status bar keeps its colour", error);
  }
}

import { defaultConnection } from "korvessa-platform/client/default";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import { isOfflineEnabled } from "korvessa-utilities/lib/offline/offline";

/** So many files are fetched beside what the user does. */
const AT_ONCE = 3;

/** Another build has another list. */
const buildOfPage = (): string =>
  document.querySelector("script[type=module][src]")?.getAttribute("src") ?? "";

/**
 * Has the browser keep the code of all screens, where the community works offline: who loses the connection may not
 * have opened them yet. A phone app has its files with it.
 */
export async function keepFiles(): Promise<void> {
  if (!isOfflineEnabled() || isCordova() || !defaultConnection().status().connected) return;
  const files: unknown = await (await fetch(`/files.json?hash=${buildOfPage()}`)).json();
  const waiting = Array.isArray(files) ? files.map((file) => `/${file}`) : [];
  const fetchNext = async (): Promise<void> => {
    for (let file = waiting.shift(); file; file = waiting.shift()) await (await fetch(file)).blob();
  };
  await Promise.all(Array.from({ length: AT_ONCE }, fetchNext));
}

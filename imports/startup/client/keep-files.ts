import { defaultConnection } from "korvessa-platform/client/default";
import { autorun } from "korvessa-platform/reactivity/computation";
import { _console } from "korvessa-utilities/common/console";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import { isOfflineEnabled } from "korvessa-utilities/lib/offline/offline";

/** So many files are fetched beside what the user does. */
const AT_ONCE = 3;

/** Another build has another list. */
const buildOfPage = (): string =>
  document.querySelector("script[type=module][src]")?.getAttribute("src") ?? "";

async function fetchAll(): Promise<void> {
  const files: unknown = await (await fetch(`/files.json?hash=${buildOfPage()}`)).json();
  const waiting = Array.isArray(files) ? files.map((file) => `/${file}`) : [];
  const fetchNext = async (): Promise<void> => {
    for (let file = waiting.shift(); file; file = waiting.shift()) await (await fetch(file)).blob();
  };
  await Promise.all(Array.from({ length: AT_ONCE }, fetchNext));
}

/**
 * Has the browser keep the code of all screens, where the community works offline: who loses the connection may not
 * have opened them yet. If it is lost meanwhile, this begins anew with the next one. A phone app has its files with it.
 */
export async function keepFiles(): Promise<void> {
  if (!isOfflineEnabled() || isCordova()) return;
  await new Promise<void>((resolve) => {
    autorun((computation) => {
      if (!defaultConnection().status().connected) return;
      const finish = (): void => {
        computation.stop();
        resolve();
      };
      fetchAll().then(finish, (error: unknown) =>
        _console.log("The code of all screens is not kept yet", error),
      );
    });
  });
}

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

/** In the tab's memory: how many files of the list it has. A worker keeps only those that it has fetched itself. */
function progressOfTab(): Readonly<{ read: () => number; note: (count: number) => void }> {
  const worker = "serviceWorker" in navigator ? navigator.serviceWorker.controller?.scriptURL : undefined;
  const key = `fetched ${buildOfPage()} ${worker ?? ""}`;
  return {
    read: () => {
      try {
        return Number(sessionStorage.getItem(key));
      } catch {
        // The browser is told to keep nothing.
        return 0;
      }
    },
    note: (count) => {
      try {
        sessionStorage.setItem(key, String(count));
      } catch {
        // The next page begins anew.
      }
    },
  };
}

/** Goes on where the tab's last page was left: there are hundreds of files. */
async function fetchAll(): Promise<void> {
  const progress = progressOfTab();
  const answer: unknown = await (await fetch(`/files.json?hash=${buildOfPage()}`)).json();
  const files: readonly unknown[] = Array.isArray(answer) ? answer : [];
  const underWay = new Set<number>();
  let next = progress.read();
  const fetchNext = async (): Promise<void> => {
    for (let at = next++; at < files.length; at = next++) {
      underWay.add(at);
      await (await fetch(`/${String(files[at])}`)).blob();
      underWay.delete(at);
      progress.note(Math.min(next, ...underWay));
    }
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

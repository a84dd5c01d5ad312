import { enter, setInitialData } from "imports/startup/client/initial-data/initial-data";
import { localConfig } from "imports/startup/client/initial-data/local-config";
import type { Candidate } from "imports/startup/client/initial-data/should-update";
import type {} from "imports/startup/client/page-data";
import { subscribeInitialData } from "korvessa-ui/util/subscribe-initial-data";
import { allPresent } from "korvessa-utilities/common/scoped";
import { getScopeForIframeOrEmpty } from "korvessa-utilities/lib/scope/client-scope";

/** Another page that shows the app in a frame says where it is; else the address does, by what came with the page. */
function readScope(): Candidate {
  const framed = getScopeForIframeOrEmpty();
  if (allPresent(framed)) return { ...framed, fromLocal: true };
  return globalThis.korvessaPage?.scope ?? { ...localConfig.get(), fromLocal: true };
}

/**
 * Done before anything is drawn: the screens know where they are from the start, and what they need is on its way.
 * The same subscription is found again when they ask for it.
 */
export function enterPage(): void {
  const scope = readScope();
  if (!scope.communityId) return;
  enter(scope);
  subscribeInitialData();
}

export const browserSetInitialData = () =>
  setInitialData("browserSetInitialData", { read: readScope, remember: localConfig.set });

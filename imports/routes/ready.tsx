import { appReady } from "korvessa-utilities/common/app-ready";
import { useEffect } from "korvessa-vendor/react";

let isReady = false;

/** Says that the first page is there, in the place of the one that came without scripts. */
export function Ready() {
  useEffect(() => {
    if (isReady) return;
    isReady = true;
    globalThis.prerenderReady = true;
    appReady({ callerName: "renderer-page" });
  }, []);
  return null;
}

import { setting } from "korvessa-platform/settings";
import { logAppInitialization } from "korvessa-utilities/common/logs/app-initialization";

/** Lets the page begin without a connection. Where that is impossible it goes on without. */
export function registerServiceWorker(): void {
  if (!("serviceWorker" in navigator)) {
    logAppInitialization("serviceWorker is not in navigator!");
    return;
  }
  if (setting("public.disableServiceWorker") === true) return;
  navigator.serviceWorker.register("/sw.js").then(
    () => logAppInitialization("serviceWorker registered with success!"),
    (error: unknown) => logAppInitialization("Error registering serviceWorker!", error),
  );
}

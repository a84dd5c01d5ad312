import { setting } from "korvessa-platform/settings";
import { respond } from "korvessa-platform/web/respond";
import { route } from "korvessa-platform/web/routes";

/** Takes the place of the worker in browsers that have one, empties its cache and goes. */
export const LAST_WORKER = `
self.addEventListener("install", () => self.skipWaiting());
self.addEventListener("activate", (event) => {
  const emptied = caches.keys().then((names) => Promise.all(names.map((name) => caches.delete(name))));
  event.waitUntil(emptied.then(() => self.registration.unregister()));
});
`;

/** Browsers ask for the worker's script with each visit, and only by it can they be rid of one. */
if (setting("public.disableServiceWorker") === true)
  route("GET", "/sw.js", ({ headers }, response) =>
    respond(headers, response, { type: "text/javascript; charset=utf-8", body: LAST_WORKER }),
  );

import { PageShell } from "imports/startup/client/page-shell";
import { Cache } from "korvessa-platform/cache/cache";
import { receiveInto } from "korvessa-platform/client/default";
import { useTables } from "korvessa-platform/collection/tables";
import { runStartup } from "korvessa-platform/startup";
import { createRoot } from "korvessa-vendor/react-dom/client";

const place = document.getElementById("app");
if (!place) throw new Error('The page has no element "app"');

const cache = new Cache();
useTables(cache);
receiveInto(cache.replicas);
runStartup();
createRoot(place).render(<PageShell />);

import { PageShell } from "imports/startup/client/page-shell";
import { openCache } from "imports/startup/client/open-cache";
import { runStartup } from "korvessa-platform/startup";
import { createRoot } from "korvessa-vendor/react-dom/client";

const place = document.getElementById("app");
if (!place) throw new Error('The page has no element "app"');

openCache();
runStartup();
createRoot(place).render(<PageShell />);

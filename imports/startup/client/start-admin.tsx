import "korvessa-styles/base/index.css";
import { PageShell } from "imports/startup/client/page-shell";
import { createRoot } from "korvessa-vendor/react-dom/client";

/** The admin site shows whether its server is there. */
export function startAdmin(): void {
  const place = document.getElementById("app");
  if (!place) throw new Error('The page has no element "app"');
  createRoot(place).render(<PageShell />);
}

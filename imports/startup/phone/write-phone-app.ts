import { cpSync, rmSync, writeFileSync } from "node:fs";
import { basename, join } from "node:path";
import { phonePage } from "korvessa-platform/web/page";

/** What only a server needs of the client's build. */
const LEFT_OUT: readonly string[] = [".vite", "earlier", "error-pages"];

/** Which event it is, the page learns from the phone. */
const LOADING = `<div id="static-app" style="position:fixed;inset:0;display:grid;place-items:center;background:#fff">
<img src="/packages/korvessa-styles/images/loading.svg" width="48" height="48" alt="Loading"></div>`;

/**
 * Writes all that the phone's web view shows: the client's files, and a page that knows this installation's server. The
 * app's shell takes the folder as it is, and answers with the page where there is no file.
 */
export function writePhoneApp({
  clientFolder,
  folder,
}: Readonly<{ clientFolder: string; folder: string }>): void {
  rmSync(folder, { recursive: true, force: true });
  cpSync(clientFolder, folder, { recursive: true, filter: (path) => !LEFT_OUT.includes(basename(path)) });
  writeFileSync(join(folder, "index.html"), phonePage(clientFolder, LOADING));
}

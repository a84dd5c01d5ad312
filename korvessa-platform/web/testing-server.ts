import { mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { testFolder } from "korvessa-platform/store/testing";
import { afterwards } from "korvessa-platform/testing/afterwards";
import { startWebServer } from "korvessa-platform/web/server";

/** Serves the routes of the loaded modules, without the app's own pages. Answers the server's address. */
export async function startTestWebServer(): Promise<string> {
  const clientFolder = testFolder();
  mkdirSync(join(clientFolder, ".vite"));
  writeFileSync(join(clientFolder, ".vite/manifest.json"), '{"a.ts":{"file":"assets/a.js","isEntry":true}}');
  const server = await startWebServer({ port: 0, clientFolder });
  afterwards(() => server.stop());
  return `http://localhost:${server.port}`;
}

import { mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { testFolder } from "korvessa-platform/store/testing";
import { afterwards } from "korvessa-platform/testing/afterwards";
import { startWebServer } from "korvessa-platform/web/server";
import type { WebServer } from "korvessa-platform/web/server";

/** Serves the routes of the loaded modules, without the app's own pages. */
export async function openTestWebServer(): Promise<WebServer> {
  const clientFolder = testFolder();
  mkdirSync(join(clientFolder, ".vite"));
  writeFileSync(join(clientFolder, ".vite/manifest.json"), '{"a.ts":{"file":"assets/a.js","isEntry":true}}');
  const web = await startWebServer({ port: 0, clientFolder });
  afterwards(() => web.stop());
  return web;
}

/** The same, for whoever needs its address alone. */
export const startTestWebServer = async (): Promise<string> =>
  `http://localhost:${(await openTestWebServer()).port}`;

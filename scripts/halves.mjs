import { join } from "node:path";
import { root } from "./project.mjs";

export const HALVES = ["client", "server"];

/** Each program of the server is a file of its own: the server itself, its threads and tools. */
const ENTRIES = {
  client: "imports/startup/client/main.tsx",
  server: {
    main: "imports/startup/server/entry.ts",
    manage: "imports/manage/entry.ts",
    phone: "imports/startup/phone/entry.ts",
    reader: "korvessa-platform/store/reader.ts",
    connection: "korvessa-platform/store/postgres/connection.ts",
  },
};

/** Three thousand lines about how libraries are written would hide the first error of our own. */
const CHECKS = { moduleLevelDirective: false, ineffectiveChunkOptimization: false };

/** Builds one half into a folder of its name. With `watch` it answers the watcher that builds again on changes. */
export async function buildHalf(half, folder, further = {}) {
  const { build } = await import("vite");
  return build({
    root,
    logLevel: "warn",
    build: {
      ssr: half === "server",
      outDir: join(folder, half),
      emptyOutDir: true,
      rollupOptions: { input: ENTRIES[half], checks: CHECKS },
      ...further,
    },
  });
}

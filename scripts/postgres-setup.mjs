import { spawn } from "node:child_process";
import { once } from "node:events";
import { rmSync } from "node:fs";
import { join } from "node:path";
import { createInterface } from "node:readline";
import { findPostgres } from "./postgres.mjs";
import { root } from "./project.mjs";

/** A server in a process of its own, which also ends it when the tests are broken off. */
async function startServer() {
  // What the machine's own end would lose does not matter here.
  const child = spawn(
    process.execPath,
    [join(root, "scripts/postgres-server.mjs"), "fsync=off", "full_page_writes=off"],
    { stdio: ["pipe", "pipe", "inherit"] },
  );
  const ended = once(child, "exit");
  const url = await Promise.race([
    once(createInterface({ input: child.stdout }), "line").then(([line]) => line),
    ended.then(() => Promise.reject(new Error("PostgreSQL has not started"))),
  ]);
  return {
    url,
    async stop() {
      child.stdin.end();
      await ended;
    },
  };
}

/** Before the tests of PostgreSQL: a server for all of them runs, and the program of its connections is built. */
export default async function setup() {
  const { build } = await import("vite");
  const folder = join(root, "dist", `postgres-tests-${process.pid}`);
  const [server] = await Promise.all([
    findPostgres().then(startServer),
    build({
      root,
      logLevel: "error",
      define: { KORVESSA_SIDE: JSON.stringify("server") },
      build: {
        ssr: true,
        outDir: folder,
        rollupOptions: { input: { connection: "korvessa-platform/store/postgres/connection.ts" } },
      },
    }),
  ]);
  process.env.TEST_DATABASE_SERVER = server.url;
  process.env.CONNECTION_PROGRAM = join(folder, "connection.js");
  return async () => {
    await server.stop();
    rmSync(folder, { recursive: true, force: true });
  };
}

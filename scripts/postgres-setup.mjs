import { rmSync } from "node:fs";
import { join } from "node:path";
import { findPostgres, startPostgres } from "./postgres.mjs";
import { root } from "./project.mjs";

/** Before the tests of PostgreSQL: a server for all of them runs, and the program of its connections is built. */
export default async function setup() {
  const { build } = await import("vite");
  const folder = join(root, "dist", `postgres-tests-${process.pid}`);
  const [server] = await Promise.all([
    // What the machine's own end would lose does not matter here.
    findPostgres().then((programs) => startPostgres(programs, { fsync: "off", full_page_writes: "off" })),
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

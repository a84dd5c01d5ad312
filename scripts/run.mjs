/**
 * Runs a TypeScript module as the server's half, without a build: `node scripts/run.mjs path/of/module.ts …`.
 * Tests start processes of their own with it.
 */
import { resolve } from "node:path";
import { runnerImport } from "vite";
import { root } from "./project.mjs";

// It goes with the process that has forked it, however that ends.
process.on("disconnect", () => process.exit());

await runnerImport(resolve(root, process.argv[2]), {
  root,
  configFile: false,
  logLevel: "error",
  resolve: { tsconfigPaths: true },
  define: { KORVESSA_SIDE: '"server"' },
});

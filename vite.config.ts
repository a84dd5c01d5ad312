import { builtinModules } from "node:module";
import { defineConfig, type Plugin } from "vite";
import project from "./package.json" with { type: "json" };

/** The worker must lie at the root of the site under a name that never changes. */
const serviceWorker: Plugin = {
  name: "service-worker",
  apply: (_config, { command, isSsrBuild }) => command === "build" && !isSsrBuild,
  buildStart() {
    this.emitFile({ type: "chunk", id: "app/service-worker.ts", fileName: "sw.js" });
  },
};

/**
 * What every build has in common. The browser's half and the server's half are two builds of the same modules;
 * `scripts/build.mjs` names what each begins with.
 */
export default defineConfig(({ isSsrBuild }) => ({
  resolve: { tsconfigPaths: true },
  plugins: [serviceWorker],
  define: {
    KORVESSA_SIDE: JSON.stringify(isSsrBuild ? "server" : "client"),
    KORVESSA_VERSION: JSON.stringify(project.version),
  },
  build: isSsrBuild
    ? {
        target: "node20",
        sourcemap: true,
        copyPublicDir: false,
        rollupOptions: {
          output: { entryFileNames: "[name].js" },
          external: [...builtinModules, ...builtinModules.map((name) => `node:${name}`)],
        },
      }
    : { manifest: true },
}));

import { builtinModules } from "node:module";
import { defineConfig } from "vite";
import project from "./package.json" with { type: "json" };

/**
 * What every build has in common. The browser's half and the server's half are two builds of the same modules;
 * `scripts/build.mjs` names what each begins with.
 */
export default defineConfig(({ isSsrBuild }) => ({
  resolve: { tsconfigPaths: true },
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

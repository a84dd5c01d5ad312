import { builtinModules } from "node:module";
import { defineConfig } from "vite";

/** The browser's half and the server's half are two builds of the same modules. */
export default defineConfig(({ isSsrBuild }) => ({
  resolve: { tsconfigPaths: true },
  define: { KORVESSA_SIDE: JSON.stringify(isSsrBuild ? "server" : "client") },
  build: isSsrBuild
    ? {
        outDir: "dist/server",
        target: "node20",
        sourcemap: true,
        rollupOptions: {
          // The store's workers are files of their own.
          input: { main: "imports/startup/server/entry.ts" },
          output: { entryFileNames: "[name].js" },
          external: [...builtinModules, ...builtinModules.map((name) => `node:${name}`)],
        },
      }
    : {
        outDir: "dist/client",
        manifest: true,
        rollupOptions: { input: "imports/startup/client/main.tsx" },
      },
}));

/*
 * Runs a Vite build of one entry with the client's side of the facades chosen.
 */
import { join, resolve } from "node:path";
import { loadVite } from "korvessa-vendor/vite";

/**
 * The folder above this one, to which the alias points.
 */
const vendor = resolve(import.meta.dirname, "..");

/** Builds an entry for the browser, as the program is built. */
export async function buildForBrowser(entry: string, outDir: string, external: string[] = []): Promise<void> {
  const { build } = await loadVite();
  // The output folder is emptied first. The manifest tells callers the final name of the entry's
  // file.
  await build({
    configFile: false,
    logLevel: "error",
    root: resolve(vendor, ".."),
    resolve: { alias: { "korvessa-vendor": vendor } },
    define: { KORVESSA_SIDE: '"client"' },
    build: {
      outDir: join(outDir),
      emptyOutDir: true,
      manifest: true,
      rollupOptions: { input: entry, external },
    },
  });
}

import { existsSync, readdirSync, rmSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";
import { isAlive } from "korvessa-platform/store/alive";
import { loadVite } from "korvessa-vendor/vite";

/** The folder above this file that holds the bundler's configuration. */
function projectFolder(): string {
  let folder = dirname(fileURLToPath(import.meta.url));
  while (!existsSync(join(folder, "vite.config.ts"))) {
    if (dirname(folder) === folder)
      throw new Error("A program that was not built needs the project's sources");
    folder = dirname(folder);
  }
  return folder;
}

const FOLDER = "programs-";

/** Removes what processes left behind that were ended before they could. */
function removeOld(dist: string): void {
  for (const name of existsSync(dist) ? readdirSync(dist) : [])
    if (name.startsWith(FOLDER) && !isAlive(Number(name.slice(FOLDER.length))))
      rmSync(join(dist, name), { recursive: true, force: true });
}

const built = new Map<string, Promise<string>>();

async function build(entry: string): Promise<string> {
  const root = projectFolder();
  const { build: buildWithVite } = await loadVite();
  const dist = join(root, "dist");
  removeOld(dist);
  const outDir = join(dist, `${FOLDER}${process.pid}`);
  process.once("exit", () => rmSync(outDir, { recursive: true, force: true }));
  const name = entry.replaceAll(/\W/g, "-");
  await buildWithVite({
    root,
    logLevel: "error",
    define: { KORVESSA_SIDE: JSON.stringify("server") },
    build: { ssr: true, outDir, emptyOutDir: false, rollupOptions: { input: { [name]: join(root, entry) } } },
  });
  return join(outDir, `${name}.js`);
}

/**
 * Makes a program that Node.js can run of a source file, named from the project's folder: for threads and
 * processes that are started from code which was not built, as tests do. Answers the program's file.
 */
export function bundle(entry: string): Promise<string> {
  let file = built.get(entry);
  if (!file) built.set(entry, (file = build(entry)));
  return file;
}

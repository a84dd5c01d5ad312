import { accessSync, constants } from "node:fs";
import { delimiter, join } from "node:path";
import { run } from "./project.mjs";

/** The same engine without a browser's own windows: it takes a quarter of the processor time. */
const LIGHT = "chromium-headless-shell";
const NAMES = [LIGHT, "chromium", "chromium-browser", "google-chrome", "google-chrome-stable", "chrome"];

const isProgram = (path) => {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
};

const onPath = (names) =>
  (process.env.PATH ?? "")
    .split(delimiter)
    .flatMap((folder) => names.map((name) => join(folder, name)))
    .find(isProgram);

/** The path of a Chromium: the one that `CHROMIUM` names, one on the path, or the system's package, newly installed. */
export async function findChromium() {
  const named = process.env.CHROMIUM;
  if (named) {
    if (isProgram(named)) return named;
    throw new Error(`CHROMIUM names no program: ${named}`);
  }
  const found = onPath(NAMES);
  if (found) return found;
  if (process.getuid?.() !== 0 || !onPath(["apt-get"]))
    throw new Error("No Chromium was found: install one, or name its program in CHROMIUM");
  console.error("Installing Chromium …");
  const env = { DEBIAN_FRONTEND: "noninteractive" };
  for (const step of [["update"], ["install", "--yes", "--no-install-recommends", LIGHT]]) {
    const { code, output } = await run("apt-get", step, { env, quiet: true });
    if (code !== 0) throw new Error(`Chromium could not be installed:\n${output}`);
  }
  const installed = onPath(NAMES);
  if (!installed) throw new Error("The system's package brought no Chromium: name one in CHROMIUM");
  return installed;
}

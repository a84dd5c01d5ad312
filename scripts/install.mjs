import { existsSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { root, run } from "./project.mjs";

const OLDEST_NODE = [20, 19];

const packagesOf = (path) => JSON.parse(readFileSync(join(root, path), "utf8")).packages;

/** Whether the installed packages are those of the lock file; packages for other systems may be absent. */
function isInstalled() {
  if (!existsSync(join(root, "node_modules/.package-lock.json"))) return false;
  const installed = packagesOf("node_modules/.package-lock.json");
  return Object.entries(packagesOf("package-lock.json")).every(
    ([path, wanted]) =>
      path === "" ||
      (path in installed
        ? installed[path].version === wanted.version
        : wanted.optional || wanted.devOptional),
  );
}

/** Brings `node_modules` to the state of the lock file, which stays as it is. */
export async function install() {
  const [major, minor] = process.versions.node.split(".").map(Number);
  if (major < OLDEST_NODE[0] || (major === OLDEST_NODE[0] && minor < OLDEST_NODE[1]))
    throw new Error(`Node.js ${OLDEST_NODE.join(".")} or newer is needed, this is ${process.versions.node}`);
  if (isInstalled()) return;
  console.error("Installing packages …");
  const parameters = ["install", "--no-save", "--no-audit", "--no-fund", "--loglevel=error", "--include=dev"];
  const { code } = await run("npm", parameters, { aside: true });
  if (code !== 0) throw new Error("The packages could not be installed");
}

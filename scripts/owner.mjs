import { statSync } from "node:fs";
import { join, resolve } from "node:path";
import { root } from "./project.mjs";

export const dataFolder = resolve(root, process.env.DATA_DIR || "data");

/** What root installs, builds or stores is closed to the servers of another user: they would not start again. */
export function requireOwner(command) {
  if (process.getuid?.() !== 0) return;
  // The servers write error pages also where a database keeps the documents. Without data the build says whose servers they are.
  const written = [join(dataFolder, "store.db"), join(dataFolder, "error-pages"), join(root, "dist")];
  const found = written.find((path) => statSync(path, { throwIfNoEntry: false }));
  const owner = found ? statSync(found).uid : 0;
  if (owner === 0) return;
  const given = ["SETTINGS", "DATA_DIR", "PORT"].filter((name) => process.env[name]);
  const variables = given.map((name) => `${name}="${process.env[name]}" `).join("");
  throw new Error(
    `"${found}" belongs to another user. Run this as that user: sudo -u '#${owner}' env ${variables}${command}`,
  );
}

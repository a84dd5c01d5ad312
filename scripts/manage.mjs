/** `npm run manage -- …`: installs and builds what is missing, then runs the operator's command on the store. */
import { statSync } from "node:fs";
import { join, resolve } from "node:path";
import { build } from "./build.mjs";
import { install } from "./install.mjs";
import { root, runNode } from "./project.mjs";

const folder = resolve(root, process.env.DATA_DIR || "data");

/** What root installs, builds or stores is closed to the servers of another user. */
function requireOwner() {
  // The servers write error pages also where a database keeps the documents.
  const written = ["store.db", "error-pages"].map((name) => join(folder, name));
  const found = written.map((path) => statSync(path, { throwIfNoEntry: false })).find(Boolean);
  if (process.getuid?.() === 0 && found && found.uid !== 0)
    throw new Error(
      `The data in "${folder}" belongs to another user. Run commands as that user: sudo -u '#${found.uid}' env DATA_DIR="${folder}" npm run manage -- --help`,
    );
}

try {
  requireOwner();
  await install();
  await build();
  const { code, signal } = await runNode(
    ["--enable-source-maps", join(root, "dist/server/manage.js"), ...process.argv.slice(2)],
    {
      // npm goes to the project's folder. Files are named from where the command was typed.
      cwd: process.env.INIT_CWD,
      env: {
        DATA_DIR: folder,
        ...(process.env.SETTINGS && { SETTINGS: resolve(root, process.env.SETTINGS) }),
        NODE_ENV: "production",
      },
    },
  );
  if (signal)
    console.error(`The command was ended from outside (${signal}), and may have done a part of its work`);
  process.exitCode = code;
} catch (error) {
  console.error(error.message);
  process.exitCode = 1;
}

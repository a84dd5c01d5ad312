/** `npm run manage -- …`: installs and builds what is missing, then runs the operator's command on the store. */
import { join } from "node:path";
import { build } from "./build.mjs";
import { install } from "./install.mjs";
import { root, runNode } from "./project.mjs";

try {
  await install();
  await build();
  const { code } = await runNode(
    ["--enable-source-maps", join(root, "dist/server/manage.js"), ...process.argv.slice(2)],
    { env: { DATA_DIR: process.env.DATA_DIR || join(root, "data"), NODE_ENV: "production" } },
  );
  process.exitCode = code;
} catch (error) {
  console.error(error.message);
  process.exitCode = 1;
}

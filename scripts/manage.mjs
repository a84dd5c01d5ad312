/** `npm run manage -- …`: installs and builds what is missing, then runs the operator's command on the store. */
import { join, resolve } from "node:path";
import { build } from "./build.mjs";
import { install } from "./install.mjs";
import { dataFolder, requireOwner } from "./owner.mjs";
import { root, runNode } from "./project.mjs";

try {
  requireOwner("npm run manage -- --help");
  await install();
  await build();
  const { code, signal } = await runNode(
    ["--enable-source-maps", join(root, "dist/server/manage.js"), ...process.argv.slice(2)],
    {
      // npm goes to the project's folder. Files are named from where the command was typed.
      cwd: process.env.INIT_CWD,
      env: {
        DATA_DIR: dataFolder,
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

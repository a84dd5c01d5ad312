/**
 * `npm start`: installs and builds what is missing, then runs the attendee app and the admin site, two
 * processes on one store. `npm run dev` does the same and begins anew whenever a source changes.
 */
import { fork } from "node:child_process";
import { join } from "node:path";
import { build, copyBuild, writePhoneApp } from "./build.mjs";
import { HALVES, buildHalf } from "./halves.mjs";
import { install } from "./install.mjs";
import { dataFolder, requireOwner } from "./owner.mjs";
import { root } from "./project.mjs";

const isDevelopment = process.argv.includes("--dev");
const SITES = [
  { role: "app", title: "Attendee app" },
  { role: "admin", title: "Admin site" },
];

let isEnding = false;
let running = [];

function startSite({ role, title }, folder) {
  const child = fork(join(folder, "server/main.js"), {
    cwd: root,
    env: {
      ...process.env,
      ROLE: role,
      CLIENT_DIR: join(folder, "client"),
      DATA_DIR: dataFolder,
      ...(isDevelopment ? { RELOAD: "true" } : { NODE_ENV: process.env.NODE_ENV || "production" }),
    },
    execArgv: ["--enable-source-maps"],
  });
  const site = { child, isStopping: false, ended: undefined };
  site.ended = new Promise((resolve) => {
    child.on("exit", (code, signal) => {
      if (!site.isStopping) {
        console.error(`${title} ended by itself (${signal ?? code})`);
        if (!isDevelopment) void end(1);
      } else if (code !== 0) process.exitCode = 1;
      resolve();
    });
  });
  child.on("message", ({ address }) => console.log(`${title.padEnd(14)}${address}`));
  return site;
}

const start = (folder) => (running = SITES.map((site) => startSite(site, folder)));

async function stop() {
  const sites = running;
  running = [];
  for (const site of sites) {
    site.isStopping = true;
    site.child.kill("SIGTERM");
  }
  await Promise.all(sites.map(({ ended }) => ended));
}

/** Passes the wish to end on to both sites, which first finish what they are doing. */
async function end(code) {
  if (isEnding) return;
  isEnding = true;
  await stop();
  process.exit(code || process.exitCode);
}

async function watch() {
  process.env.NODE_ENV = "development";
  const folder = join(root, "dist/development");
  let restarting = Promise.resolve();
  let timer;
  const unfinished = new Set(HALVES);
  const restart = async () => {
    await stop();
    if (!isEnding) start(folder);
  };
  for (const half of HALVES) {
    const watcher = await buildHalf(half, folder, { minify: false, watch: {} });
    watcher.on("event", (event) => {
      if (event.code === "START") unfinished.add(half);
      if (event.code === "ERROR") console.error(event.error.message);
      if (event.code === "BUNDLE_END") void event.result.close();
      if (event.code !== "END") return;
      unfinished.delete(half);
      clearTimeout(timer);
      // One change usually rebuilds both halves: they restart the sites together.
      timer = setTimeout(() => {
        if (unfinished.size === 0) restarting = restarting.then(restart);
      }, 100);
    });
  }
}

for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"]) process.on(signal, () => void end(0));

// npm's shell does not pass on the signal that ends it: then its end is the sign.
const parent = process.ppid;
if (process.env.npm_lifecycle_event) setInterval(() => process.ppid !== parent && void end(0), 500).unref();

try {
  requireOwner("npm start");
  await install();
  if (isDevelopment) await watch();
  else {
    await build();
    await writePhoneApp();
    const folder = await copyBuild();
    if (!isEnding) start(folder);
  }
} catch (error) {
  console.error(error.message);
  process.exitCode = 1;
}

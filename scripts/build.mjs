import {
  closeSync,
  cpSync,
  existsSync,
  mkdirSync,
  openSync,
  readdirSync,
  renameSync,
  rmSync,
  statSync,
  utimesSync,
  writeFileSync,
} from "node:fs";
import { join } from "node:path";
import { setTimeout as wait } from "node:timers/promises";
import { HALVES } from "./halves.mjs";
import { root, runNode, sources } from "./project.mjs";

const dist = join(root, "dist");
const stamp = join(dist, "built");

const TEST = /\.(test|bench)\.tsx?$/;
const CONFIGURATION = [
  "vite.config.ts",
  "tsconfig.json",
  "package-lock.json",
  "scripts/halves.mjs",
  "scripts/one-side.ts",
];

const lock = join(dist, "lock");

/** In milliseconds: whoever has not touched the lock for so long has ended without giving it back. */
const LEFT_BEHIND = 30_000;

function takeLock() {
  try {
    closeSync(openSync(lock, "wx"));
    return true;
  } catch (error) {
    if (error.code !== "EEXIST") throw error;
  }
  const held = statSync(lock, { throwIfNoEntry: false });
  if (held && held.mtimeMs < Date.now() - LEFT_BEHIND) rmSync(lock, { force: true });
  return false;
}

/** Does something with the build, while the other commands that were started at the same moment wait. */
async function alone(work) {
  mkdirSync(dist, { recursive: true });
  while (!takeLock()) await wait(100);
  const free = () => rmSync(lock, { force: true });
  process.once("exit", free);
  // After a long sleep of the machine another command may have taken it for left behind, and removed it.
  const touch = () => existsSync(lock) && utimesSync(lock, new Date(), new Date());
  const touching = setInterval(touch, LEFT_BEHIND / 10);
  try {
    return await work();
  } finally {
    clearInterval(touching);
    process.off("exit", free);
    free();
  }
}

function isFresh() {
  if (!existsSync(stamp)) return false;
  const builtAt = statSync(stamp).mtimeMs;
  const configuration = CONFIGURATION.map((path) => ({
    path,
    changedAt: statSync(join(root, path)).mtimeMs,
  }));
  return [...sources(), ...configuration].every(
    ({ path, changedAt }) => changedAt <= builtAt || TEST.test(path),
  );
}

/** The phone app holds the address and the public settings of this installation, which change without a build. */
export const writePhoneApp = () =>
  alone(async () => {
    const { code, output } = await runNode([join(dist, "server/phone.js"), join(dist, "phone")], {
      env: { CLIENT_DIR: join(dist, "client") },
      quiet: true,
    });
    if (code !== 0) throw new Error(output.trim() || "The phone app could not be written");
  });

async function buildAnew() {
  const startedAt = new Date();
  const next = join(dist, `next-${process.pid}`);
  mkdirSync(next, { recursive: true });
  try {
    const { code, output } = await runNode([join(root, "scripts/build-halves.mjs"), next], {
      env: { NODE_ENV: "production" },
      quiet: true,
    });
    if (code !== 0) throw new Error(`The build failed:\n${output}`);
    for (const half of HALVES) {
      if (existsSync(join(dist, half))) renameSync(join(dist, half), join(next, `old-${half}`));
      renameSync(join(next, half), join(dist, half));
    }
    writeFileSync(stamp, "");
    utimesSync(stamp, startedAt, startedAt);
  } finally {
    rmSync(next, { recursive: true, force: true });
  }
}

/**
 * Builds both halves unless no source has changed since the last time. The new build takes the old one's place only
 * when it is whole, so that a failure leaves what ran before.
 */
export const build = () => alone(async () => isFresh() || buildAnew());

const COPY = "running-";

/** In milliseconds: so long a page may stay open that an earlier build has made. */
const OPEN_AT_MOST = 3 * 24 * 60 * 60 * 1000;

function isAlive(pid) {
  try {
    return pid !== process.pid && process.kill(pid, 0);
  } catch (error) {
    return error.code === "EPERM";
  }
}

/** Open pages still ask for their own files, which bear the hash of their contents, after an update. */
function keepFiles(ended, folder) {
  const earlier = join(folder, "client/earlier");
  mkdirSync(earlier, { recursive: true });
  const keep = (part, isWanted, move) => {
    const from = join(ended, "client", part);
    for (const name of existsSync(from) ? readdirSync(from) : [])
      if (isWanted(join(from, name)) && !existsSync(join(folder, "client/assets", name)))
        move(join(from, name), join(earlier, name));
  };
  keep("earlier", (file) => statSync(file).mtimeMs > Date.now() - OPEN_AT_MOST, renameSync);
  // A copy is as old as the end of its server.
  keep("assets", () => true, cpSync);
}

/**
 * Copies the build for the servers of this process: a later build, which any command may make of changed sources,
 * takes no file away from them. Answers the folder. It takes over what is still asked for of servers that have ended.
 */
export const copyBuild = () => alone(copyForServers);

function copyForServers() {
  const ended = readdirSync(dist).filter(
    (name) => name.startsWith(COPY) && !isAlive(Number.parseInt(name.slice(COPY.length))),
  );
  const folder = join(dist, `${COPY}${process.pid}-${Date.now()}`);
  for (const half of HALVES) cpSync(join(dist, half), join(folder, half), { recursive: true });
  for (const name of ended) {
    const taken = join(folder, "ended");
    renameSync(join(dist, name), taken);
    keepFiles(taken, folder);
    rmSync(taken, { recursive: true, force: true });
  }
  return folder;
}

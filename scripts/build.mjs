import {
  cpSync,
  existsSync,
  mkdirSync,
  readdirSync,
  renameSync,
  rmSync,
  statSync,
  utimesSync,
  writeFileSync,
} from "node:fs";
import { join } from "node:path";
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
export async function writePhoneApp() {
  const { code, output } = await runNode([join(dist, "server/phone.js"), join(dist, "phone")], {
    env: { CLIENT_DIR: join(dist, "client") },
    quiet: true,
  });
  if (code !== 0) throw new Error(output.trim() || "The phone app could not be written");
}

/**
 * Builds both halves unless no source has changed since the last time. The new build takes the old one's place only
 * when it is whole, so that a failure leaves what ran before.
 */
export async function build() {
  if (isFresh()) return;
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
export function copyBuild() {
  const ended = readdirSync(dist).filter(
    (name) => name.startsWith(COPY) && !isAlive(Number.parseInt(name.slice(COPY.length))),
  );
  const folder = join(dist, `${COPY}${process.pid}-${Date.now()}`);
  for (const half of HALVES) cpSync(join(dist, half), join(folder, half), { recursive: true });
  for (const name of ended) {
    const taken = join(folder, "ended");
    try {
      renameSync(join(dist, name), taken);
    } catch (error) {
      // Other servers that start at this moment have been faster.
      if (error.code === "ENOENT") continue;
      throw error;
    }
    keepFiles(taken, folder);
    rmSync(taken, { recursive: true, force: true });
  }
  return folder;
}

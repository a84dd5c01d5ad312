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
async function writePhoneApp() {
  const { code, output } = await runNode([join(dist, "server/phone.js"), join(dist, "phone")], {
    env: { CLIENT_DIR: join(dist, "client") },
    quiet: true,
  });
  if (code !== 0) throw new Error(output.trim() || "The phone app could not be written");
}

/** Builds both halves unless no source has changed since the last time, and writes the phone app. */
export async function build() {
  if (!isFresh()) await buildHalves();
  await writePhoneApp();
}

/** The new build takes the old one's place only when it is whole, so that a failure leaves what ran before. */
async function buildHalves() {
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

function isAlive(pid) {
  try {
    return process.kill(pid, 0);
  } catch (error) {
    return error.code === "EPERM";
  }
}

/**
 * Copies the build for the servers of this process: a later build, which any command may make of changed sources,
 * takes no file away from them. Answers the folder, and removes those of processes that have ended.
 */
export function copyBuild() {
  for (const name of readdirSync(dist))
    if (name.startsWith(COPY) && !isAlive(Number(name.slice(COPY.length))))
      rmSync(join(dist, name), { recursive: true, force: true });
  const folder = join(dist, `${COPY}${process.pid}`);
  for (const half of HALVES) cpSync(join(dist, half), join(folder, half), { recursive: true });
  return folder;
}

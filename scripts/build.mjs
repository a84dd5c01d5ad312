import {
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
import { root, sources } from "./project.mjs";

export const HALVES = ["client", "server"];

/** Each program of the server is a file of its own: the server itself and the threads that it starts. */
const ENTRIES = {
  client: "imports/startup/client/main.tsx",
  server: { main: "imports/startup/server/entry.ts", reader: "korvessa-platform/store/reader.ts" },
};

/** Builds one half into a folder of its name. With `watch` it answers the watcher that builds again on changes. */
export async function buildHalf(half, folder, further = {}) {
  const { build } = await import("vite");
  return build({
    root,
    logLevel: "warn",
    build: {
      ssr: half === "server",
      outDir: join(folder, half),
      emptyOutDir: true,
      rollupOptions: { input: ENTRIES[half] },
      ...further,
    },
  });
}

const dist = join(root, "dist");
const stamp = join(dist, "built");

const TEST = /\.(test|bench)\.tsx?$/;
const CONFIGURATION = /^(vite\.config\.ts|tsconfig\.json|package-lock\.json)$/;

function isFresh() {
  if (!existsSync(stamp)) return false;
  const builtAt = statSync(stamp).mtimeMs;
  const configuration = readdirSync(root)
    .filter((name) => CONFIGURATION.test(name))
    .map((name) => ({ path: name, changedAt: statSync(join(root, name)).mtimeMs }));
  return [...sources(), ...configuration].every(
    ({ path, changedAt }) => changedAt <= builtAt || TEST.test(path),
  );
}

/**
 * Builds both halves unless no source has changed since the last time. The new build takes the old one's
 * place only when it is whole, so that a failure leaves what ran before.
 */
export async function build() {
  if (isFresh()) return;
  const startedAt = new Date();
  const next = join(dist, `next-${process.pid}`);
  mkdirSync(next, { recursive: true });
  try {
    await Promise.all(HALVES.map((half) => buildHalf(half, next)));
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

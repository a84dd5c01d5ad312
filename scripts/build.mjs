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
import { root, runNode, sources, tool } from "./project.mjs";

const dist = join(root, "dist");
const stamp = join(dist, "built");

const isTest = /\.(test|bench)\.tsx?$/;
const CONFIGURATION = /^(vite\.config\.ts|tsconfig\.json|package-lock\.json)$/;

function isFresh() {
  if (!existsSync(stamp)) return false;
  const builtAt = statSync(stamp).mtimeMs;
  const configuration = readdirSync(root)
    .filter((name) => CONFIGURATION.test(name))
    .map((name) => ({ path: name, changedAt: statSync(join(root, name)).mtimeMs }));
  return [...sources(), ...configuration].every(
    ({ path, changedAt }) => changedAt <= builtAt || isTest.test(path),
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
    const halves = [
      { name: "client", flags: [] },
      { name: "server", flags: ["--ssr"] },
    ];
    const results = await Promise.all(
      halves.map(({ name, flags }) =>
        runNode(
          [tool("vite/bin/vite.js"), "build", "--logLevel", "warn", "--outDir", join(next, name), ...flags],
          { quiet: true },
        ),
      ),
    );
    const failures = results.filter(({ code }) => code !== 0).map(({ output }) => output);
    if (failures.length > 0) throw new Error(`The build failed:\n${failures.join("\n")}`);
    for (const { name } of halves) {
      const old = join(next, `old-${name}`);
      if (existsSync(join(dist, name))) renameSync(join(dist, name), old);
      renameSync(join(next, name), join(dist, name));
    }
    writeFileSync(stamp, "");
    utimesSync(stamp, startedAt, startedAt);
  } finally {
    rmSync(next, { recursive: true, force: true });
  }
}

import { spawn } from "node:child_process";
import { readdirSync, statSync } from "node:fs";
import { dirname, join, relative } from "node:path";
import { fileURLToPath } from "node:url";

export const root = dirname(dirname(fileURLToPath(import.meta.url)));

const SOURCE_FOLDERS = /^(korvessa-.*|imports|app|public)$/;

/** Every file and folder below the source folders: `{ path, changedAt }`, the path from the project's root. */
export function sources() {
  const found = [];
  const visit = (folder) => {
    found.push({ path: relative(root, folder), changedAt: statSync(folder).mtimeMs });
    for (const entry of readdirSync(folder, { withFileTypes: true })) {
      const path = join(folder, entry.name);
      if (entry.isDirectory()) visit(path);
      else if (entry.isFile()) found.push({ path: relative(root, path), changedAt: statSync(path).mtimeMs });
    }
  };
  for (const name of readdirSync(root)) if (SOURCE_FOLDERS.test(name)) visit(join(root, name));
  return found;
}

/**
 * Tests and benches have data and settings of their own. Those that the shell names for `npm start` and `npm run manage`
 * belong to an installation: its database and its mail server.
 */
export function leaveInstallation() {
  for (const name of ["SETTINGS", "DATA_DIR", "HOST", "PORT", "ROLE"]) delete process.env[name];
}

/** The script behind a package's command, so that it runs with this Node.js on every system. */
export const tool = (path) => join(root, "node_modules", path);

/** How long the output may stay open after a program's end: what it has left behind holds it, and is not waited for. */
const LAST_WORDS = 5_000;

/**
 * Runs a program to its end, or for as many milliseconds as `limit` says. Answers its exit code, the signal that has
 * ended it, if one has, and what it wrote, unless that went to the terminal: with `aside` to its error output, where it
 * does not come between what the command itself answers.
 */
export function run(command, parameters, { env, cwd = root, quiet = false, aside = false, limit } = {}) {
  return new Promise((resolve, reject) => {
    const child = spawn(command, parameters, {
      cwd,
      env: { ...process.env, ...(quiet && !process.stdout.isTTY ? { NO_COLOR: "1" } : {}), ...env },
      stdio: quiet ? ["ignore", "pipe", "pipe"] : ["inherit", aside ? 2 : "inherit", "inherit"],
      shell: process.platform === "win32" && command === "npm",
    });
    const chunks = [];
    child.stdout?.on("data", (chunk) => chunks.push(chunk));
    child.stderr?.on("data", (chunk) => chunks.push(chunk));
    const timer = limit && setTimeout(() => child.kill("SIGKILL"), limit);
    const end = () => child.kill();
    process.once("exit", end);
    child.on("error", reject);
    child.on("exit", () => {
      clearTimeout(timer);
      process.off("exit", end);
      setTimeout(() => {
        child.stdout?.destroy();
        child.stderr?.destroy();
      }, LAST_WORDS).unref();
    });
    child.on("close", (code, signal) =>
      resolve({
        code: code ?? 1,
        signal,
        output: Buffer.concat(chunks).toString() + (signal ? `ended by ${signal}\n` : ""),
      }),
    );
  });
}

export const runNode = (parameters, options) => run(process.execPath, parameters, options);

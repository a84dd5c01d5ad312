/**
 * `npm run bench`: measures all `*.bench.ts`, one after the other, each in a process of its own, and prints one
 * table: each figure, its goal, and whether it is held; with `--json` the list alone. `npm run bench -- pattern …` measures those files
 * whose paths contain one of the patterns. A file exports
 * `benches: { name: string; goal: number; atMost: boolean; measure(): Promise<number> | number }[]`.
 * `x.client.bench.ts` is built as the browser's half is, any other one as the server's.
 */
import { fork } from "node:child_process";
import { mkdirSync, readFileSync, rmSync } from "node:fs";
import { join } from "node:path";
import { findChromium } from "./chromium.mjs";
import { install } from "./install.mjs";
import { leaveInstallation, root, sources } from "./project.mjs";

leaveInstallation();

const parameters = process.argv.slice(2);
if (parameters.some((parameter) => parameter.startsWith("-") && parameter !== "--json")) {
  console.log(`Usage: npm run bench -- [--json] [pattern …]

measures all figures and prints them beside their goals; with patterns only those of the files *.bench.ts
whose paths contain one of them. --json prints the list alone.`);
  process.exit(parameters.includes("--help") ? 0 : 1);
}
const isJson = parameters.includes("--json");
const patterns = parameters.filter((parameter) => !parameter.startsWith("--"));

const isChosen = (path) => patterns.length === 0 || patterns.some((pattern) => path.includes(pattern));

async function buildAll(files, side, folder) {
  if (files.length === 0) return [];
  const { build } = await import("vite");
  const names = files.map((file, index) => [`bench-${index}`, file]);
  // Where the store looks for the programs of its threads, as in the built server.
  const programs =
    side === "server"
      ? {
          reader: "korvessa-platform/store/reader.ts",
          connection: "korvessa-platform/store/postgres/connection.ts",
        }
      : {};
  await build({
    root,
    logLevel: "error",
    define: { KORVESSA_SIDE: JSON.stringify(side) },
    build: {
      ssr: true,
      outDir: folder,
      rollupOptions: { input: { ...Object.fromEntries(names), ...programs } },
    },
  });
  return names.map(([name, file]) => ({ file, built: join(folder, `${name}.js`) }));
}

/** What takes longer hangs. */
const LIMIT = 20 * 60_000;

/** Answers the figures of a file: all of them, or those that came before it failed. */
function measure({ file, built }) {
  return new Promise((resolve) => {
    const figures = [];
    const child = fork(join(root, "scripts/measure.mjs"), [built], {
      execArgv: ["--expose-gc"],
      timeout: LIMIT,
      // What a bench prints must not come between the figures.
      stdio: ["ignore", isJson ? "ignore" : "inherit", "inherit", "ipc"],
    });
    child.on("message", (figure) => figures.push(figure));
    child.on("exit", (code) => {
      if (code !== 0) {
        process.exitCode = 1;
        console.error(`${file} could not be measured`);
        figures.push({ name: file, ratio: null, goal: null, holds: false });
      }
      resolve(figures);
    });
  });
}

function resultOf({ ratio, holds }) {
  if (ratio === null) return "FAILED";
  return holds ? "held" : "MISSED";
}

function printTable(figures) {
  console.table(
    figures.map(({ name, ratio, goal, atMost, holds }) => ({
      figure: name,
      measured: ratio === null ? "" : Number(ratio.toPrecision(3)),
      goal: goal === null ? "" : `${atMost ? "≤" : "≥"} ${goal}`,
      result: resultOf({ ratio, holds }),
    })),
  );
  const held = figures.filter(({ holds }) => holds).length;
  const minutes = Math.ceil(process.uptime() / 60);
  console.log(`${held} of ${figures.length} goals held, after ${minutes} minute${minutes > 1 ? "s" : ""}`);
}

const folder = join(root, "dist", `bench-${process.pid}`);
try {
  await install();
  const files = sources()
    .map(({ path }) => path.replaceAll("\\", "/"))
    .filter((path) => path.endsWith(".bench.ts") && isChosen(path));
  const inBrowser = files.filter((path) => path.endsWith(".client.bench.ts"));
  if (files.some((file) => readFileSync(join(root, file), "utf8").includes("openBrowser")))
    process.env.CHROMIUM = await findChromium();
  mkdirSync(folder, { recursive: true });
  const built = [
    ...(await buildAll(
      files.filter((path) => !inBrowser.includes(path)),
      "server",
      join(folder, "server"),
    )),
    ...(await buildAll(inBrowser, "client", join(folder, "client"))),
  ];
  const figures = [];
  for (const [index, bench] of built.entries()) {
    if (!isJson) console.log(`${index + 1} of ${built.length}: ${bench.file}`);
    figures.push(...(await measure(bench)));
  }
  if (isJson)
    console.log(
      JSON.stringify(figures.map(({ name, ratio, goal, holds }) => ({ name, ratio, goal, holds }))),
    );
  else printTable(figures);
} catch (error) {
  console.error(error.message);
  process.exitCode = 1;
} finally {
  rmSync(folder, { recursive: true, force: true });
}

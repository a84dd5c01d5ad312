/**
 * `npm test`: types, lint, format, modules that nobody loads, and all tests, side by side. `npm test -- pattern …` runs
 * the tests whose paths contain one of the patterns, and nothing else. The last line is "N passed, N failed".
 */
import { existsSync, mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { build } from "./build.mjs";
import { findChromium } from "./chromium.mjs";
import { install } from "./install.mjs";
import { findPostgres } from "./postgres.mjs";
import { leaveInstallation, runNode, sources, tool } from "./project.mjs";

leaveInstallation();

const patterns = process.argv.slice(2);
const total = { passed: 0, failed: 0 };

/** What has not ended by then hangs, and counts as failed. */
const LIMIT = 40 * 60_000;

let isThrough = false;

// However the run ends, its last line and its exit code tell how.
process.on("exit", () => {
  if (!isThrough) total.failed++;
  if (total.failed > 0) process.exitCode = 1;
  console.log(`${total.passed} passed, ${total.failed} failed`);
});
for (const signal of ["SIGINT", "SIGTERM", "SIGHUP"]) process.on(signal, () => process.exit(1));
process.on("uncaughtException", (error) => {
  console.error(error);
  process.exit(1);
});

function fail(title, text) {
  total.failed++;
  console.error(`\n✗ ${title}\n${text}`);
}

async function check(title, parameters) {
  const { code, output } = await runNode(parameters, { quiet: true, limit: LIMIT });
  if (code === 0) console.log(`✓ ${title}`);
  else fail(title, output);
}

const tests = () =>
  sources()
    .map(({ path }) => path.replaceAll("\\", "/"))
    .filter((path) => /\.test\.tsx?$/.test(path))
    .filter((path) => patterns.length === 0 || patterns.some((pattern) => path.includes(pattern)));

async function runTests(projects) {
  const folder = mkdtempSync(join(tmpdir(), "korvessa-test-"));
  const counts = join(folder, "counts.json");
  try {
    const { code, output } = await runNode(
      [
        tool("vitest/vitest.mjs"),
        "run",
        "--reporter=minimal",
        "--reporter=./scripts/count-reporter.mjs",
        ...projects.map((name) => `--project=${name}`),
        ...patterns,
      ],
      { quiet: true, limit: LIMIT, env: { TEST_COUNTS: counts } },
    );
    // Without counts the run has ended before any test did.
    if (!existsSync(counts)) return fail(`tests (${projects.join(", ")})`, output);
    const { passed, failed } = JSON.parse(readFileSync(counts, "utf8"));
    total.passed += passed;
    total.failed += code !== 0 && failed === 0 ? 1 : failed;
    console.log(output);
  } finally {
    rmSync(folder, { recursive: true, force: true });
  }
}

async function runBrowserTests() {
  try {
    [process.env.CHROMIUM] = await Promise.all([findChromium(), build()]);
  } catch (error) {
    return fail("browser tests", error.message);
  }
  await runTests(["browser"]);
}

/** What is asked of PostgreSQL, too or only: `vitest.config.ts` names the same. */
const ONLY_ON_POSTGRES = /\/store\/postgres\//;
const ON_POSTGRES =
  /\/store\/(?:postgres\/|store|narrow)|^korvessa-platform\/(?:jobs|methods)\/|life-of-an-event|last-seat/;

/** Where there is no PostgreSQL those tests are left out, and the run says so; where all must be tested it fails. */
async function projectsBeside(paths) {
  if (!paths.some((path) => ON_POSTGRES.test(path))) return [];
  try {
    await findPostgres();
    return ["postgres"];
  } catch (error) {
    if (process.env.CI) fail("tests on PostgreSQL", error.message);
    else console.warn(`\n!!! The tests on PostgreSQL are LEFT OUT: ${error.message}\n`);
    return [];
  }
}

try {
  await install();
  const chosen = tests();
  const inBrowser = chosen.filter((path) => path.includes(".browser.test."));
  if (chosen.length === 0) fail("tests", `No test's path contains ${patterns.join(" or ")}`);
  // Before the browser is looked for: two installations at once would be in each other's way.
  const further = await projectsBeside(chosen);
  const work = [];
  if (patterns.length === 0)
    work.push(
      check("types", [tool("typescript/bin/tsc"), "--noEmit"]),
      check("lint", [tool("oxlint/bin/oxlint"), "--type-aware"]),
      check("format", [tool("oxfmt/bin/oxfmt"), "--check"]),
      check("modules that nobody loads", [
        tool("knip/bin/knip.js"),
        "--production",
        "--include",
        "files",
        "--no-progress",
      ]),
    );
  if (chosen.some((path) => !inBrowser.includes(path) && !ONLY_ON_POSTGRES.test(path)))
    work.push(runTests(["server", "client"]));
  // By themselves: a database that does not start fails no other test.
  if (further.length > 0) work.push(runTests(further));
  if (inBrowser.length > 0) work.push(runBrowserTests());
  await Promise.all(work);
} catch (error) {
  fail("preparation", error.message);
}
isThrough = true;

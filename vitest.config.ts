import { defineConfig } from "vitest/config";
import type { Plugin } from "vitest/config";

const resolve = { tsconfigPaths: true };
/** Limits of time end what hangs. They judge no speed: other work on the machine may slow a test down many times. */
const patience = {
  setupFiles: ["./scripts/patient-tests.ts"],
  testTimeout: 300_000,
  hookTimeout: 300_000,
  expect: { poll: { timeout: 200_000 } },
};
const everywhere = { include: ["**/*.test.{ts,tsx}"], exclude: ["node_modules/**", "dist/**"] };

/**
 * What is asked of PostgreSQL too: what queries mean, what transactions, jobs and calls promise, and the life of an event.
 * Each of these files opens its stores with `testStore`, which looks at `TEST_STORE`.
 */
const ON_POSTGRES = [
  "korvessa-platform/store/{store,narrow}.test.ts",
  "korvessa-platform/store/postgres/*.test.ts",
  "korvessa-platform/{jobs,methods}/*.test.ts",
  "korvessa-collections/life-of-an-event.test.ts",
  "korvessa-collections/collections/meetings/memberships/last-seat.test.ts",
];

/** What a module finds by `import.meta.glob` changes without it: such a module is read anew each time. */
const globsAnew: Plugin = {
  name: "globs-anew",
  configureVitest: ({ experimental_defineCacheKeyGenerator: defineKey }) =>
    defineKey(({ sourceCode }) => (sourceCode.includes("import.meta.glob") ? false : undefined)),
};

/** What a test's project has defined. The name keeps what one side has read of a module apart from the other's. */
const side = (name: "server" | "client") => ({
  resolve,
  define: { KORVESSA_SIDE: JSON.stringify(name) },
  plugins: [{ name: `side-${name}` }, globsAnew],
});

/**
 * Kinds of tests, told apart by their names:
 * `x.test.ts` runs as the server does, `x.client.test.tsx` as the browser does (in an emulated page),
 * `x.browser.test.ts` drives the built app in a real browser.
 */
export default defineConfig({
  test: {
    pool: "forks",
    // Most of a test's time goes into reading the program's modules: what has not changed is kept between runs.
    experimental: { fsModuleCache: true },
    projects: [
      {
        ...side("server"),
        test: {
          name: "server",
          include: everywhere.include,
          exclude: [...everywhere.exclude, "**/*.{client,browser}.test.{ts,tsx}", "**/postgres/*.test.ts"],
          ...patience,
        },
      },
      {
        ...side("server"),
        test: {
          name: "postgres",
          include: ON_POSTGRES,
          globalSetup: "./scripts/postgres-setup.mjs",
          env: { TEST_STORE: "postgres" },
          ...patience,
          maxWorkers: 2,
          sequence: { groupOrder: 1 },
        },
      },
      {
        ...side("client"),
        test: {
          name: "client",
          environment: "./scripts/lasting-page.ts",
          include: ["**/*.client.test.{ts,tsx}"],
          exclude: everywhere.exclude,
          ...patience,
        },
      },
      {
        ...side("server"),
        test: {
          name: "browser",
          include: ["**/*.browser.test.ts"],
          globalSetup: "./scripts/browser-setup.mjs",
          exclude: everywhere.exclude,
          ...patience,
          // A click can miss what moves at that moment. What is really broken fails each time.
          retry: process.env["CI"] ? 2 : 0,
          maxWorkers: 3,
          sequence: { groupOrder: 2 },
        },
      },
    ],
  },
});

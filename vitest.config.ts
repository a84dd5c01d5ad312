import { defineConfig } from "vitest/config";

const resolve = { tsconfigPaths: true };
const everywhere = { include: ["**/*.test.{ts,tsx}"], exclude: ["node_modules/**", "dist/**"] };

/**
 * Three kinds of tests, told apart by their names:
 * `x.test.ts` runs as the server does, `x.client.test.tsx` as the browser does (in an emulated page),
 * `x.browser.test.ts` drives the built app in a real browser.
 */
export default defineConfig({
  test: {
    pool: "forks",
    projects: [
      {
        resolve,
        define: { KORVESSA_SIDE: '"server"' },
        test: {
          name: "server",
          include: everywhere.include,
          exclude: [...everywhere.exclude, "**/*.{client,browser}.test.{ts,tsx}"],
          testTimeout: 20_000,
        },
      },
      {
        resolve,
        define: { KORVESSA_SIDE: '"client"' },
        test: {
          name: "client",
          environment: "jsdom",
          include: ["**/*.client.test.{ts,tsx}"],
          exclude: everywhere.exclude,
          testTimeout: 20_000,
        },
      },
      {
        resolve,
        define: { KORVESSA_SIDE: '"server"' },
        test: {
          name: "browser",
          include: ["**/*.browser.test.ts"],
          globalSetup: "./scripts/browser-setup.mjs",
          exclude: everywhere.exclude,
          testTimeout: 60_000,
          hookTimeout: 60_000,
          fileParallelism: false,
        },
      },
    ],
  },
});

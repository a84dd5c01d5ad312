/*
 * Checks how the logs package listens in on the browser console. Each test puts recording
 * functions in place of the console's methods, then loads the package afresh with the setting
 * under test, and compares what the console showed with what the package recorded.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";

type Line = [operation: string, ...values: unknown[]];

const lines: Line[] = [];
const original = { ...console };
const shown =
  (operation: string) =>
  (...values: unknown[]) =>
    void lines.push([operation, ...values]);

/** The page as it loads: a console, the settings, then the package, then the end of start-up. */
async function load(enableClientLogging?: boolean) {
  globalThis.korvessaSettings = { public: { packages: { logs: { enableClientLogging } } } };
  // Without the reset a second import would return the modules already loaded, with the earlier
  // test's setting and records.
  vi.resetModules();
  const logs = await import("korvessa-logs/index");
  const { runStartup } = await import("korvessa-platform/startup");
  runStartup();
  return logs;
}

beforeEach(() => {
  // Emptied in place, because the recording functions hold on to this same array.
  lines.length = 0;
  for (const name of ["log", "debug", "info", "warn", "error"] as const) console[name] = shown(name);
});
afterEach(() => void Object.assign(console, original));

test("with client logging off the console speaks to nobody else", async () => {
  const { recentRecords } = await load();
  console.warn("careful", 1);
  expect(lines).toEqual([["warn", "careful", 1]]);
  expect(recentRecords()).toEqual([]);
});

test("with client logging on the Logger hears each line once, and may write to the console itself", async () => {
  const { Logger, addLogTarget, recentRecords } = await load(true);
  addLogTarget(({ message }) => console.log("sent", message));
  console.log("hello", { a: 1 });
  // The target's line comes first, since the Logger hears a line before the console shows it. That
  // inner line is shown but not recorded, or the two would call each other without end.
  expect(lines).toEqual([
    ["log", "sent", "hello"],
    ["log", "hello", { a: 1 }],
  ]);
  expect(recentRecords()).toMatchObject([{ level: "info", message: "hello", values: [{ a: 1 }] }]);

  // A Logger that throws must not cost the page its line: it is still shown, after a notice.
  Logger.error = () => {
    throw new Error("broken");
  };
  lines.length = 0;
  console.error("lost");
  expect(lines).toEqual([
    ["error", "No logger"],
    ["error", "lost"],
  ]);
});

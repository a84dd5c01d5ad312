/*
 * Runs the log helpers and `timed` against a console whose methods are replaced by recorders.
 * `load` puts the settings in place and imports fresh modules, the helpers then write, and the
 * tests compare the shared `lines` with what is expected.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";

const all = ["appInitilization", "importer", "mongoQueries", "performance"];

async function load(settings: object = { packages: { logs: { channels: all } } }) {
  globalThis.korvessaSettings = { public: { ...settings } };
  // The timers read their settings once, while their module loads, so the settings must be set and
  // the old modules dropped before the imports.
  vi.resetModules();
  const [app, importer, queries, jobs, performance, measuring] = await Promise.all([
    import("korvessa-utilities/common/logs/app-initialization"),
    import("korvessa-utilities/common/logs/importer"),
    import("korvessa-utilities/common/logs/mongo-queries"),
    import("korvessa-utilities/common/logs/jobs"),
    import("korvessa-utilities/common/logs/performance"),
    import("korvessa-utilities/common/timed"),
  ]);
  return { ...app, ...importer, ...queries, ...jobs, ...performance, ...measuring };
}

const lines: unknown[][] = [];
beforeEach(() => {
  // Emptied in place, because the array is a constant shared by the recorders and the tests.
  lines.length = 0;
  for (const name of ["log", "debug", "error", "time", "timeEnd"] as const) {
    // The method's name comes first in each record, so a `log` line can be told from a `debug` or
    // `error` line.
    vi.spyOn(console, name).mockImplementation((...line: unknown[]) => void lines.push([name, ...line]));
  }
});
afterEach(() => void vi.restoreAllMocks());

test("each channel writes its prefix, the message as text, and the values as they are", async () => {
  const { logAppInitialization, logPeopleImporter, logMongoQueries, logJobs } = await load();
  const value = { id: 1 };
  logAppInitialization("auth init", value);
  logPeopleImporter("3 rows");
  logMongoQueries(404);
  logJobs("done", { error: null });
  logJobs("failed", "job", { error: "broken" });
  expect(lines).toEqual([
    ["debug", "[appInitilization] auth init", value],
    ["debug", "[IMPORTER] [PEOPLE] 3 rows"],
    ["debug", "[query] 404"],
    ["log", "[jobs] done", { error: null }],
    ["error", "[jobs] failed", "job", { error: "broken" }],
  ]);
  // `toEqual` would accept a copy; this checks that the very same object reaches the console.
  expect(lines[0]?.[2]).toBe(value);
});

test.each([
  [{ packages: { logs: { channels: ["mongoQueries"] } } }, [["debug", "[query] b"]]],
  [{}, []],
])("with the settings %j the server writes the debug lines of %j", async (settings, written) => {
  const { logAppInitialization, logMongoQueries, logJobs } = await load(settings);
  logAppInitialization("a");
  logMongoQueries("b");
  logJobs("c");
  // The jobs line appears in both cases, because `logJobs` writes with `log` and its channel is in
  // neither setting.
  expect(lines).toEqual([...written, ["log", "[jobs] c"]]);
});

test.each([
  [
    { logging: { performance: true } },
    [
      ["time", "[performance] set-up"],
      ["timeEnd", "[performance] set-up", 1],
    ],
  ],
  [{ logging: { performance: true, disableAll: true } }, []],
  [{}, []],
])("timers run with the settings %j as they should", async (settings, expected) => {
  const { logPerformanceStart, logPerformanceEnd } = await load(settings);
  logPerformanceStart("set-up");
  logPerformanceEnd("set-up", 1);
  expect(lines).toEqual(expected);
});

test("a timed function behaves as before; the time of a promise is that of its work", async () => {
  const { timed } = await load();
  vi.useFakeTimers();
  const creator = { size: 2 };
  // A plain function, not an arrow, so that `this` is the `creator` given by `call`: 2 * 3 = 6.
  const create = timed("pages", function (this: typeof creator, factor: number) {
    return new Promise<number>((resolve) => void setTimeout(() => resolve(this.size * factor), 30));
  });
  const result = create.call(creator, 3);
  // The fake clock moves exactly 30 ms, which is the duration expected in the line.
  await vi.advanceTimersByTimeAsync(30);
  expect(await result).toBe(6);
  vi.useRealTimers();
  expect(lines).toEqual([["debug", "[performance] pages took 30 ms"]]);
  expect(() => timed("fails", () => expect.fail("broken"))()).toThrow("broken");
});

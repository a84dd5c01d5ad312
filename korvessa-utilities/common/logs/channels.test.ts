import { afterEach, beforeEach, expect, test, vi } from "vitest";

async function load(settings: object = {}) {
  globalThis.korvessaSettings = { public: { ...settings } };
  vi.resetModules();
  const [app, importer, queries, jobs, performance] = await Promise.all([
    import("korvessa-utilities/common/logs/app-initialization"),
    import("korvessa-utilities/common/logs/importer"),
    import("korvessa-utilities/common/logs/mongo-queries"),
    import("korvessa-utilities/common/logs/jobs"),
    import("korvessa-utilities/common/logs/performance"),
  ]);
  return { ...app, ...importer, ...queries, ...jobs, ...performance };
}

const lines: unknown[][] = [];
beforeEach(() => {
  lines.length = 0;
  for (const name of ["log", "debug", "error", "time", "timeEnd"] as const) {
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
  expect(lines[0]?.[2]).toBe(value);
});

test("the settings can choose the channels whose debug lines are written", async () => {
  const { logAppInitialization, logMongoQueries, logJobs } = await load({
    packages: { logs: { channels: ["mongoQueries"] } },
  });
  logAppInitialization("a");
  logMongoQueries("b");
  logJobs("c");
  expect(lines).toEqual([
    ["debug", "[query] b"],
    ["log", "[jobs] c"],
  ]);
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

/*
 * Tests how settings are checked and how they are read. checkSettings sorts what it is given into
 * refused values and unknown names, while readSettings joins a file, the environment and the
 * defaults. Two tests hold KNOWN_SETTINGS against the source files and the operating guide, so a
 * new setting needs an entry there and a line in the guide. The tests that need a settings file
 * write one into a test folder and pass its path as SETTINGS.
 */
import { readdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import { KNOWN_SETTINGS } from "imports/startup/server/known-settings";
import { checkSettings, readSettings } from "imports/startup/server/read-settings";
import { testFolder } from "korvessa-platform/store/testing";

// Each row has the settings, the complaints and the unknown names, and an unknown name is no
// complaint. An empty text for behavior passes, and so does an adminHost without a scheme, while
// an appHost needs one. The name constructor is tried because plain objects inherit a property of
// that name, so a careless lookup would take it for a known setting.
test.each([
  [{ public: { environment: "staging" }, jobsSecretKey: "x" }, [], []],
  [{ jobsSecretKey: 5 }, ["jobsSecretKey must be a text"], []],
  [{ public: "app" }, ["public must be an object"], []],
  [{ mail: { behavior: "NOSEND" } }, [expect.stringContaining("SEND_TO_KORVESSA, NO_SEND")], []],
  [{ public: { environment: "live" } }, [expect.stringContaining("production, staging, development")], []],
  [{ mail: { server: "mail.example.com:25", behavior: "" } }, [expect.stringContaining("smtp://")], []],
  [{ public: { appHost: "our events" } }, [expect.stringContaining("https://app.example.com")], []],
  [{ public: { appHost: "app.example.com" } }, [expect.stringContaining("https://app.example.com")], []],
  [{ public: { appHost: "http://localhost:3000/", adminHost: "admin.example.com" } }, [], []],
  [{ mail: { from: "events.example.com" } }, [expect.stringContaining("events@example.com")], []],
  [{ databaseUrl: "db.example.com/korvessa" }, [expect.stringContaining("postgresql://")], []],
  [
    { frameAncestors: ["https://*.example.com", "our site"] },
    [expect.stringContaining("frameAncestors")],
    [],
  ],
  [{ databaseReplicaUrl: "postgresql://standby/events" }, [expect.stringContaining("needs databaseUrl")], []],
  [{ stopSeconds: -1, trustedProxies: 0 }, ["stopSeconds cannot be less than 0"], []],
  [{ public: { appHosts: "x" }, constructor: 1 }, [], ["public.appHosts", "constructor"]],
])("settings %j", (given, refused, unknown) => {
  expect(checkSettings(given)).toEqual({ refused, unknown });
});

test("what modules read is no unknown setting", () => {
  // The folders are sought from the working directory, so the test has to be started at the root
  // of the repository.
  const files = readdirSync(".")
    .filter((name) => /^(korvessa-.+|imports|app)$/.test(name))
    .flatMap((folder) =>
      readdirSync(folder, { recursive: true, encoding: "utf8" }).map((name) => join(folder, name)),
    )
    .filter((path) => /(?<!\.test)\.tsx?$/.test(path));
  // Finds only names written out in double quotes. One that is put together at run time, as in a
  // template string, goes unnoticed.
  const read = files.flatMap((path) => [
    ...readFileSync(path, "utf8").matchAll(/\bsetting\("([\w.]+)"(, settings\.public)?\)/g),
  ]);
  // With settings.public as second argument the name is relative to public, so its full name gets
  // that prefix.
  const settings = read.map(([, name = "", isPublic]) => (isPublic ? `public.${name}` : name));
  const known = Object.keys(KNOWN_SETTINGS);
  // If the pattern ever stopped matching, the next check would pass on an empty list. This one
  // would then fail.
  expect(settings.length).toBeGreaterThan(50);
  // The dots at both ends let an entry cover what lies beneath it but not names that merely begin
  // alike: a.b covers a.b.c and not a.bc.
  expect(settings.filter((name) => !known.some((one) => `${name}.`.startsWith(`${one}.`)))).toEqual([]);
});

test("the documentation lists every setting, as it is described here", () => {
  // The list is taken to run to the end of the guide. Without the heading it is empty, and the
  // comparison fails.
  const [, list = ""] = readFileSync("docs/operating.md", "utf8").split("## All settings\n");
  // The lines must also stand in the order of the entries.
  const described = Object.entries(KNOWN_SETTINGS).map(([name, { says }]) => `- \`${name}\`: ${says}`);
  expect(list.split("\n").filter((line) => line.startsWith("- "))).toEqual(described);
});

test("the file's settings hold over the defaults, save for the process's role", () => {
  const file = join(testFolder(), "settings.json");
  writeFileSync(file, JSON.stringify({ public: { appHost: "https://app.example.com", isApp: true } }));
  const flags = { isApp: false, isAdmin: false, isApi: false, isSupervisor: false };
  // The file claims isApp, yet ROLE sets that flag to false and its own to true.
  expect(readSettings({ SETTINGS: file, ROLE: "supervisor" }).public).toMatchObject({
    ...flags,
    isSupervisor: true,
  });
  // What the file leaves out is derived: the admin host puts admin. before the app's host, and the
  // jobs are found at the port after PORT, 4000 + 1. The secret key is not given either, so one of
  // at least 40 characters must be filled in.
  expect(readSettings({ SETTINGS: file, ROLE: "admin", PORT: "4000" })).toMatchObject({
    jobsSecretKey: expect.stringMatching(/^.{40,}$/),
    public: {
      appHost: "https://app.example.com",
      adminHost: "https://admin.app.example.com",
      forceSSL: true,
      jobsAppUrl: "http://localhost:4001",
      ...flags,
      isAdmin: true,
    },
  });
});

test("on one machine an event's admin site is found where its pages say that it is", () => {
  expect(readSettings({ PORT: "4000" }).public).toMatchObject({ adminHost: "http://admin.localhost:4001" });
});

// An empty host counts as none and gives way to localhost at PORT. A slash at the end is dropped.
test.each([
  ["", "http://localhost:4000"],
  ["http://events.example:4000/", "http://events.example:4000"],
])("the app's host %j in the file is %s", (given, appHost) => {
  const file = join(testFolder(), "settings.json");
  writeFileSync(file, JSON.stringify({ public: { appHost: given, adminHost: "" } }));
  const adminHost = appHost.replace("//", "//admin.").replace("4000", "4001");
  expect(readSettings({ SETTINGS: file, PORT: "4000" }).public).toMatchObject({ appHost, adminHost });
});

test("where the start names no role, the file can", () => {
  const file = join(testFolder(), "settings.json");
  // Each call writes the same file anew and reads it without a ROLE, so the flags of one call do
  // not reach the next.
  const read = (flags: object) => {
    writeFileSync(file, JSON.stringify({ public: flags }));
    return readSettings({ SETTINGS: file }).public;
  };
  expect(read({ isApi: true })).toMatchObject({ isApi: true, isApp: false });
  // With no role named anywhere the process is the app.
  expect(read({})).toMatchObject({ isApi: false, isApp: true });
  expect(() => read({ isApp: true, isAdmin: true })).toThrow("several roles");
});

// Each row has a faulty environment and the text that the error must contain, so that whoever
// starts the server learns which value is meant.
test.each([
  [{ PORT: "http" }, "PORT"],
  [{ ROLE: "root" }, "ROLE"],
  [{ SETTINGS: "/nowhere.json" }, "/nowhere.json"],
])("%j is refused", (environment, name) => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
  expect(() => readSettings(environment)).toThrow(name);
});

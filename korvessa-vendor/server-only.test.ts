/*
 * Checks the facades of server libraries from both sides: some are used right after their import
 * on the server, and a client build of them all has to stay small. The second test finds the
 * facades on disk, writes an entry that imports each, builds it in a temporary folder and measures
 * the JavaScript.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";
import { build } from "vite";
import { expect, test } from "vitest";
import { compress } from "korvessa-vendor/css-compressor";
import { allFakers } from "korvessa-vendor/faker";
import { decode } from "korvessa-vendor/iconv-lite";
import { Database } from "korvessa-vendor/libsql";

const here = import.meta.dirname;
/**
 * A facade is recognized by its source: an index.ts that mentions absentOnClient, or a path that
 * begins with geoip-lite.
 */
const serverOnly = readdirSync(here, { recursive: true, encoding: "utf8" }).filter(
  (file) =>
    (file.endsWith("index.ts") && readFileSync(join(here, file), "utf8").includes("absentOnClient")) ||
    file.startsWith("geoip-lite"),
);

test("on the server the libraries are ready when the importing module runs", () => {
  expect(new Database(":memory:").prepare("select 20 + 1 as sum").get()).toMatchObject({ sum: 21 });
  expect(decode(Buffer.from([0x80]), "windows-1252")).toBe("€");
  expect(allFakers.cs_CZ.person.firstName()).toMatch(/\p{L}/u);
  // Spaces within the quoted string must survive, while the comment and the empty rule go.
  expect(compress('a { color : red; content: "x  y" } /* note */ b { }')).toBe('a{color:red;content:"x  y"}');
});

test("the browser's bundle holds none of them", async () => {
  const folder = mkdtempSync(join(tmpdir(), "facades-"));
  try {
    const entry = join(folder, "entry.ts");
    const imports = serverOnly.map(
      (file, index) => `import * as m${index} from ${JSON.stringify(join(here, file))};`,
    );
    // The values of each module flow into the page's title, so the bundler cannot drop the imports
    // as unused.
    const names = serverOnly.map((_, index) => `...Object.values(m${index})`);
    writeFileSync(entry, `${imports.join("\n")}\ndocument.title = String([${names.join()}]);`);
    await build({
      configFile: false,
      logLevel: "error",
      root: resolve(here, ".."),
      resolve: { tsconfigPaths: true, alias: { "korvessa-vendor": here } },
      define: { KORVESSA_SIDE: '"client"' },
      build: { outDir: join(folder, "out"), rollupOptions: { input: entry } },
    });
    const files = readdirSync(join(folder, "out"), { recursive: true, encoding: "utf8" }).filter((file) =>
      file.endsWith(".js"),
    );
    const size = files.reduce((sum, file) => sum + readFileSync(join(folder, "out", file)).length, 0);
    // Guards the search itself: with an empty list the bundle would be small whatever the facades
    // do.
    expect(serverOnly.length).toBeGreaterThan(15);
    // A library behind a dynamic import that is still reachable would give a file of its own.
    expect(files).toHaveLength(1);
    // Counted in bytes, as the files are read without an encoding.
    expect(size).toBeLessThan(8000);
  } finally {
    rmSync(folder, { recursive: true });
  }
});

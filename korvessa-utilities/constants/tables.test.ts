/*
 * Loads the non-test modules in and below this directory and checks their exported tables as data,
 * so a new module is covered without being listed here. The loading is awaited at the top level,
 * before the tests are declared, and a module that throws on import fails the whole run.
 */
import { readdirSync } from "node:fs";
import { expect, test } from "vitest";

const MODULES = readdirSync(import.meta.dirname, { recursive: true, encoding: "utf8" })
  .filter((file) => file.endsWith(".ts") && !file.endsWith(".test.ts"))
  .map((file) => file.replace(/\.ts$/, ""));

type Table = readonly [name: string, table: object];

/**
 * The null prototype admits lookups built by `byValue`; functions, RegExps and class instances
 * fall outside.
 */
const PLAIN: readonly unknown[] = [Object.prototype, Array.prototype, null];
const isTable = (value: unknown): value is object =>
  typeof value === "object" && value !== null && PLAIN.includes(Object.getPrototypeOf(value));

const exportsOf = async (module: string): Promise<Table[]> => {
  const exported: Record<string, unknown> = await import(`${import.meta.dirname}/${module}.ts`);
  return Object.entries(exported).flatMap(([name, value]): Table[] =>
    isTable(value) ? [[`${module} ${name}`, value]] : [],
  );
};
const TABLES = (await Promise.all(MODULES.map(exportsOf))).flat();

// `Object.isFrozen` looks at the top level only; freezing nested entries is left to `table`.
test("nobody can change a table", () => {
  expect(TABLES.filter(([, table]) => !Object.isFrozen(table)).map(([name]) => name)).toEqual([]);
});

/** Tables that give each key a display text, a limit or a default may repeat it; names of stored values may not. */
const isVocabulary = ([name, table]: Table): boolean =>
  !/LABEL|COLORS|STRINGS|ICONS|PERIODS|WIDTHS|RATIO|CONFIG|_BY_|MAP$|MAPPING$/.test(name) &&
  !Array.isArray(table) &&
  Object.entries(table).every(([key, value]) => /^[A-Z0-9_]+$/.test(key) && typeof value === "string");

test("no two names stand for the same stored text", () => {
  const vocabularies = TABLES.filter(isVocabulary);
  // Without this floor, a scan or name filter that found nothing would let the test pass on an
  // empty list.
  expect(vocabularies.length).toBeGreaterThan(50);
  const repeating = vocabularies.filter(([, table]) => {
    const values = Object.values(table);
    // A Set drops repeats: the values "a", "a", "b" leave a size of 2 against a length of 3.
    return new Set(values).size < values.length;
  });
  expect(repeating.map(([name]) => name)).toEqual([]);
});

/*
 * Fails when the architecture's map gives a path, a link or a name in a file that cannot be found.
 */
import { existsSync, readFileSync } from "node:fs";
import { expect, test } from "vitest";

const text = readFileSync("ARCHITECTURE.md", "utf8");

test("what the architecture's map names is there", () => {
  const paths = [...text.matchAll(/`((?:korvessa-\w+|imports|app)\/[\w./-]+)`|\]\(([\w./-]+)\)/g)].map(
    ([, code, link]) => code ?? link ?? "",
  );
  // Should the pattern stop matching, the list would be empty and the next check would pass
  // without looking at anything.
  expect(paths.length).toBeGreaterThan(50);
  expect(paths.filter((path) => !existsSync(path) && !existsSync(`${path}.ts`))).toEqual([]);

  const names = [...text.matchAll(/`(\w+)` in `([\w./-]+\.tsx?)`/g)];
  expect(names.length).toBeGreaterThan(5);
  const missing = names.filter(([, name = "", file = ""]) => !readFileSync(file, "utf8").includes(name));
  expect(missing.map(([match]) => match)).toEqual([]);
});

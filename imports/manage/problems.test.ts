/*
 * Reads two paths that do not exist and checks that describeProblem names the file for one and its
 * folder for the other.
 */
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { describeProblem } from "imports/manage/problems";
import { testFolder } from "korvessa-platform/store/testing";
import { expect, test } from "vitest";

// The errors come from readFile itself, so they carry the real code and path that describeProblem
// looks at.
test("whoever names a file that is not there hears whether it is the file or its folder", async () => {
  const folder = testFolder();
  const describe = (path: string) => readFile(path).catch(describeProblem);
  expect(await describe(join(folder, "people.csv"))).toBe(`There is no file "${join(folder, "people.csv")}"`);
  expect(await describe(join(folder, "away", "people.csv"))).toBe(
    `There is no folder "${join(folder, "away")}"`,
  );
});

/*
 * Scans the TypeScript sources of four folders for message ids that stand shortly before a
 * defaultMessage, and fails with the list of those that TEXT_IDS lacks. An id missing there could
 * not be given words of its own.
 */
import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { TEXT_IDS } from "imports/manage/text-ids";
import { expect, test } from "vitest";

const root = join(import.meta.dirname, "../..");
const FOLDERS = ["imports", "korvessa-collections", "korvessa-ui", "korvessa-utilities"];

/** The id of a text stands shortly before its usual words. */
const TEXT = /\bid[:=]\s*\{?"([a-z][\w.]*)"(?=[^;]{0,80}?defaultMessage)/g;

test("all texts of the pages can be said in other words", () => {
  const files = FOLDERS.flatMap((folder) =>
    readdirSync(join(root, folder), { recursive: true, encoding: "utf8" })
      .filter((name) => /\.tsx?$/.test(name) && !/\.test\.|\btrial\b/.test(name))
      .map((name) => readFileSync(join(root, folder, name), "utf8")),
  );
  const found = files.flatMap((text) => [...text.matchAll(TEXT)].map(([, id = ""]) => id));
  // A scan that finds nothing would pass the next check without having tested anything, so a
  // broken pattern or path shows here.
  expect(found.length).toBeGreaterThan(100);
  expect(found.filter((id) => !TEXT_IDS.has(id))).toEqual([]);
});

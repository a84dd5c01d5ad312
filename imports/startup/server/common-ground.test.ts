/*
 * Tests how a server compares its secretsKey and its folder of uploads with what its database
 * remembers. Each test opens a store of its own with testStore, but the settings object is shared
 * and changed in place, so a test that depends on the key sets it first.
 */
import { join } from "node:path";
import { mkdirSync, symlinkSync } from "node:fs";
import {
  checkCommonGround,
  warnOfMissingUploads,
  warnOfOtherKey,
} from "imports/startup/server/common-ground";
import { settings } from "korvessa-platform/settings";
import { ownFiles } from "korvessa-utilities/lib/files/own-files";
import { testFolder, testStore } from "korvessa-platform/store/testing";
import { expect, test, vi } from "vitest";

vi.hoisted(() => (globalThis.korvessaSettings = { secretsKey: "ours" }));

test("a server does not start beside others whose secrets or uploads it could not read", () => {
  testStore();
  const [first, second, stranger] = [testFolder(), testFolder(), testFolder()];
  checkCommonGround(first);
  // Through the link the second folder shows the same .installation mark as the first, as a shared
  // mount would.
  symlinkSync(join(first, "uploads"), join(second, "uploads"));
  checkCommonGround(second);
  expect(() => checkCommonGround(stranger)).toThrow("is not the folder in which the other servers");
  Object.assign(settings, { secretsKey: "another" });
  // The uploads still match here, so only the changed key can cause this error.
  expect(() => checkCommonGround(second)).toThrow("The setting secretsKey is not that of the other servers");
});

test("a server says that the key is missing with which its data was written", () => {
  const warn = vi.spyOn(console, "warn").mockReturnValue(undefined);
  testStore();
  Object.assign(settings, { secretsKey: "ours" });
  // Nothing is known yet and the store is not writable, so "ours" is not learnt. Otherwise the
  // first round below would already warn.
  warnOfOtherKey(() => false);
  // The first round stores "first"; "another" warns without replacing it, so the last round is
  // silent again.
  for (const secretsKey of ["first", "first", "another", "first"]) {
    Object.assign(settings, { secretsKey });
    warnOfOtherKey(() => true);
    expect(warn).toHaveBeenCalledTimes(secretsKey === "another" ? 1 : 0);
    warn.mockClear();
  }
});

test("a server says that the uploads are missing to which its data refers", () => {
  const warn = vi.spyOn(console, "warn").mockReturnValue(undefined);
  testStore();
  const folder = testFolder();
  warnOfMissingUploads(folder);
  expect(warn).not.toHaveBeenCalled();
  const file = { userId: "u", filename: "a.png", mimetype: "image/png", size: 1, createdAt: new Date() };
  ownFiles.insert(file);
  warnOfMissingUploads(folder);
  expect(warn).toHaveBeenCalledTimes(1);
  // An empty folder is enough, as only its existence is checked.
  mkdirSync(join(folder, "uploads"));
  warnOfMissingUploads(folder);
  expect(warn).toHaveBeenCalledTimes(1);
  warn.mockRestore();
});

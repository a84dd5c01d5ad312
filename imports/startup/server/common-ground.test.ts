import { join } from "node:path";
import { symlinkSync } from "node:fs";
import { checkCommonGround, warnOfOtherKey } from "imports/startup/server/common-ground";
import { settings } from "korvessa-platform/settings";
import { testFolder, testStore } from "korvessa-platform/store/testing";
import { expect, test, vi } from "vitest";

vi.hoisted(() => (globalThis.korvessaSettings = { secretsKey: "ours" }));

test("a server does not start beside others whose secrets or uploads it could not read", () => {
  testStore();
  const [first, second, stranger] = [testFolder(), testFolder(), testFolder()];
  checkCommonGround(first);
  symlinkSync(join(first, "uploads"), join(second, "uploads"));
  checkCommonGround(second);
  expect(() => checkCommonGround(stranger)).toThrow("is not the folder in which the other servers");
  Object.assign(settings, { secretsKey: "another" });
  expect(() => checkCommonGround(second)).toThrow("The setting secretsKey is not that of the other servers");
});

test("a server says that the key is missing with which its data was written", () => {
  const warn = vi.spyOn(console, "warn").mockReturnValue(undefined);
  testStore();
  Object.assign(settings, { secretsKey: "ours" });
  warnOfOtherKey(() => false);
  for (const secretsKey of ["first", "first", "another", "first"]) {
    Object.assign(settings, { secretsKey });
    warnOfOtherKey(() => true);
    expect(warn).toHaveBeenCalledTimes(secretsKey === "another" ? 1 : 0);
    warn.mockClear();
  }
});

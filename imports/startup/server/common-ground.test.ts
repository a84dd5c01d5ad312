import { join } from "node:path";
import { symlinkSync } from "node:fs";
import { checkCommonGround } from "imports/startup/server/common-ground";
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

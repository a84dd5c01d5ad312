import { readdirSync, statSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { ownSecretsKey } from "imports/startup/server/secrets-key";
import { testFolder } from "korvessa-platform/store/testing";
import { expect, test } from "vitest";

test("an installation draws its key once, where only its own user reads it", () => {
  const folder = join(testFolder(), "data");
  const key = ownSecretsKey(folder);
  expect(key).toMatch(/^[\w-]{40,}$/);
  expect(ownSecretsKey(folder)).toBe(key);
  const file = join(folder, "secrets.key");
  writeFileSync(file, `${key}\n`);
  expect(ownSecretsKey(folder)).toBe(key);
  expect(readdirSync(folder)).toEqual(["secrets.key"]);
  expect(statSync(file).mode & 0o777).toBe(0o600);
  // Secrets are stored with the key that somebody has put there before the first start, as it stands.
  writeFileSync(file, "ours, and long\n");
  expect(ownSecretsKey(folder)).toBe("ours, and long\n");
});

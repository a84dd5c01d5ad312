import { linkSync, mkdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { randomSecret } from "korvessa-platform/random";

/**
 * The key of the stored secrets that an installation without the setting `secretsKey` has drawn for itself. It
 * lies beside the store, so that all processes and all later starts have the same.
 */
export function ownSecretsKey(folder: string): string {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const file = join(folder, "secrets.key");
  const drawn = `${file}.${process.pid}`;
  writeFileSync(drawn, randomSecret(), { mode: 0o600, flush: true });
  try {
    // Unlike a renamed file, a linked one never replaces the key that another process has just put there.
    linkSync(drawn, file);
  } catch (error) {
    if (!(error instanceof Error && "code" in error && error.code === "EEXIST")) throw error;
  } finally {
    rmSync(drawn);
  }
  return readFileSync(file, "utf8");
}

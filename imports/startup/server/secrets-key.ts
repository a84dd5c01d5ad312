import { existsSync, linkSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { randomSecret } from "korvessa-platform/random";
import { makeDataFolder } from "korvessa-platform/store/access";

const DRAWN = /^[\w-]{43}\s*$/;

/**
 * The key of the stored secrets that an installation without the setting `secretsKey` has drawn for itself. It
 * lies beside the store, so that all processes and all later starts have the same.
 */
export function ownSecretsKey(folder: string): string {
  makeDataFolder(folder);
  const file = join(folder, "secrets.key");
  // Whoever only needs it can do without room on the disk.
  if (!existsSync(file)) drawKey(file);
  const written = readFileSync(file, "utf8");
  if (!written.trim())
    throw new Error(`"${file}" is empty. Put the copy of the key there; without one, remove the file.`);
  // An editor ends the copy of a drawn key with a line break. A key of another kind has always counted as it stands.
  return DRAWN.test(written) ? written.trim() : written;
}

function drawKey(file: string): void {
  const drawn = `${file}.${process.pid}`;
  try {
    writeFileSync(drawn, randomSecret(), { mode: 0o600, flush: true });
    // Unlike a renamed file, a linked one never replaces the key that another process has just put there.
    linkSync(drawn, file);
  } catch (error) {
    if (!(error instanceof Error && "code" in error && error.code === "EEXIST")) throw error;
  } finally {
    rmSync(drawn, { force: true });
  }
}

import { accessSync, chmodSync, constants, existsSync, mkdirSync, statSync, writeFileSync } from "node:fs";
import { resolve } from "node:path";
import { codeOf } from "korvessa-platform/store/engine";

/** The folder itself, and what all processes of an installation write there. */
const SHARED = ["", "store.db", "store.db-wal", "store.db-shm", "store.db-waiting", "steps.lock", "uploads"];

function requireFile(path: string): void {
  try {
    accessSync(path, constants.R_OK | constants.W_OK);
  } catch (error) {
    const code = codeOf(error);
    if (code === "ENOENT") return;
    if (code === "EROFS") throw new Error(`"${path}" is on a disk that can only be read`, { cause: error });
    if (code !== "EACCES" && code !== "EPERM") throw error;
    throw new Error(
      `"${path}" is closed to the user who runs this. Servers and commands have to run as the same user, to whom the whole folder of the data belongs.`,
      { cause: error },
    );
  }
}

/** Refuses data that this process could open, but not work with: every call would fail on its own. */
export function requireAccess(folder: string): void {
  for (const name of SHARED) requireFile(resolve(folder, name));
}

/** A proxy of another user reads the error pages in it, and cannot see what else is there. */
export const makeDataFolder = (folder: string): void =>
  void mkdirSync(folder, { recursive: true, mode: 0o711 });

/** Addresses, messages and the hashes of passwords are for nobody but the owner of the file. */
const PRIVATE = 0o600;
const OTHERS = 0o077;

/**
 * Makes the file of a database, which gives the ones beside it the same rights. A present one is not opened: when it is
 * closed again, the system forgets all locks that this process has on it.
 */
export function keepPrivate(file: string): void {
  if (!existsSync(file)) {
    writeFileSync(file, "", { mode: PRIVATE, flag: "a" });
    return;
  }
  for (const path of [file, `${file}-wal`, `${file}-shm`]) {
    const found = statSync(path, { throwIfNoEntry: false });
    // Only its owner can change the rights.
    if (found && found.uid === process.getuid?.() && found.mode & OTHERS) chmodSync(path, PRIVATE);
  }
}

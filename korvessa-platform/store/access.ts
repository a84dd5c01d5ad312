import { accessSync, constants } from "node:fs";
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

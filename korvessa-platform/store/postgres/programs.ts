import { existsSync } from "node:fs";
import { dirname, join } from "node:path";
import { fileURLToPath } from "node:url";

/** Names the connection's program where code runs that was not built, as in tests. */
const PROGRAM_VARIABLE = "CONNECTION_PROGRAM";

/** The program of the thread that holds a connection: it lies beside the server's. */
export function connectionProgram(): string {
  const here = dirname(fileURLToPath(import.meta.url));
  const built = [here, dirname(here)].map((folder) => join(folder, "connection.js")).find(existsSync);
  const program = built ?? process.env[PROGRAM_VARIABLE];
  if (!program) throw new Error("The program of the database's thread is missing: build the server first");
  return program;
}

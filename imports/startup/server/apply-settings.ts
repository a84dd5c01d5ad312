import { readSettings } from "imports/startup/server/read-settings";
import type { Environment, ProcessKind } from "imports/startup/server/read-settings";
import { ownSecretsKey } from "imports/startup/server/secrets-key";

/** Gives the process its settings. Modules read them while they load, so nothing else may be imported before. */
export function applySettings(environment: Environment, kind?: ProcessKind): void {
  const folder = environment["DATA_DIR"] || "data";
  const { secretsKey, ...others } = readSettings(environment, kind);
  // Each machine would draw a key of its own.
  if (!secretsKey && others["databaseUrl"])
    throw new Error(
      `With databaseUrl all servers need the same secretsKey: set it. The key so far stands in ${folder}/secrets.key`,
    );
  let own: string | undefined;
  globalThis.korvessaSettings = {
    ...others,
    /** Drawn when it is first asked for: a command that finds no data leaves no key in the folder. */
    get secretsKey() {
      return secretsKey || (own ??= ownSecretsKey(folder));
    },
  };
}

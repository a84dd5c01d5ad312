import { readSettings } from "imports/startup/server/read-settings";
import type { Environment, ProcessKind } from "imports/startup/server/read-settings";
import { ownSecretsKey } from "imports/startup/server/secrets-key";

/** Gives the process its settings. Modules read them while they load, so nothing else may be imported before. */
export function applySettings(environment: Environment, kind?: ProcessKind): void {
  const { secretsKey = ownSecretsKey(environment["DATA_DIR"] || "data"), ...others } = readSettings(
    environment,
    kind,
  );
  globalThis.korvessaSettings = { ...others, secretsKey };
}

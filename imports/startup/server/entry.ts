import { readSettings } from "imports/startup/server/read-settings";
import { ownSecretsKey } from "imports/startup/server/secrets-key";

/**
 * The first thing that a server process runs. Modules read settings while they load, so the program itself is
 * imported only once the settings are there.
 */
const { secretsKey = ownSecretsKey(process.env["DATA_DIR"] ?? "data"), ...others } = readSettings(
  process.env,
);
globalThis.korvessaSettings = { ...others, secretsKey };
await import("imports/startup/server/main");

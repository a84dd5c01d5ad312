import { existsSync } from "node:fs";
import { join } from "node:path";
import { ownSecretsKey } from "imports/startup/server/secrets-key";
import { setting } from "korvessa-platform/settings";
import { moveStore } from "korvessa-platform/store/move";
import { openPlace } from "korvessa-platform/store/open";
import { openStore, storeFile } from "korvessa-platform/store/store";
import type { CommandType } from "korvessa-vendor/commander";

export function moveToPostgres(program: CommandType): void {
  program
    .command("move-store")
    .description(
      "copies the embedded store into the PostgreSQL database of the setting databaseUrl, while no server runs",
    )
    .action(async () => {
      const folder = process.env["DATA_DIR"] || "data";
      const databaseUrl = setting("databaseUrl");
      if (typeof databaseUrl !== "string" || databaseUrl === "")
        throw new Error("The setting databaseUrl names no database to which the documents could go");
      if (!existsSync(storeFile(folder))) throw new Error(`There is no embedded store in ${folder}`);
      const ownKey = join(folder, "secrets.key");
      if (existsSync(ownKey) && ownSecretsKey(folder) !== setting("secretsKey"))
        throw new Error(
          `The setting secretsKey must be what stands in ${ownKey}: the stored secrets need it`,
        );
      const from = openStore({ folder });
      const to = await openPlace({ folder, databaseUrl });
      try {
        // Whoever still serves would go on writing where nobody reads any more.
        const count = from.atomic(() => moveStore(from, to, (line) => console.log(line)));
        await to.durable();
        console.log(
          `${count} documents are now in the database too, and equal to those of ${storeFile(folder)}`,
        );
      } finally {
        await to.close();
        await from.close();
      }
    });
}

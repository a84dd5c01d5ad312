/*
 * Registers a console command that copies the embedded store's documents into a PostgreSQL
 * database. Settings, store file and key are checked before the log is ended or either store is
 * opened. Then the old store is backed up, and the copying and the leaving run inside one atomic
 * call.
 */
import { existsSync } from "node:fs";
import { join } from "node:path";
import { ownSecretsKey } from "imports/startup/server/secrets-key";
import { setting } from "korvessa-platform/settings";
import { endLog } from "korvessa-platform/store/backup";
import { leave, moveStore } from "korvessa-platform/store/move";
import { openInUse, openPlace } from "korvessa-platform/store/open";
import { storeFile } from "korvessa-platform/store/store";
import type { CommandType } from "korvessa-vendor/commander";

export function moveToPostgres(program: CommandType): void {
  program
    .command("move-store")
    .description(
      "copies the embedded store into the PostgreSQL database of the setting databaseUrl, while no server runs",
    )
    .action(async () => {
      // An empty DATA_DIR counts as unset, so it also falls back to "data".
      const folder = process.env["DATA_DIR"] || "data";
      const databaseUrl = setting("databaseUrl");
      if (typeof databaseUrl !== "string" || databaseUrl === "")
        throw new Error("The setting databaseUrl names no database to which the documents could go");
      if (!existsSync(storeFile(folder))) throw new Error(`There is no embedded store in ${folder}`);
      const ownKey = join(folder, "secrets.key");
      // Without a key file in the folder there is nothing to compare, and the move goes on.
      if (existsSync(ownKey) && ownSecretsKey(folder) !== setting("secretsKey"))
        throw new Error(
          `The setting secretsKey must be what stands in ${ownKey}: the stored secrets need it`,
        );
      // Whoever still served would go on writing where nobody reads any more.
      endLog(storeFile(folder));
      const from = openInUse(folder);
      const to = await openPlace({ folder, databaseUrl });
      try {
        // The way back: the store itself will only say where its documents are.
        await from.backUpFirst();
        // The order matters: if moveStore throws, leave is not reached.
        const count = from.atomic(() => {
          const moved = moveStore(from, to, (line) => console.log(line));
          leave(from, databaseUrl);
          return moved;
        });
        // Success is reported only after both stores have settled their durable calls.
        await Promise.all([to.durable(), from.durable()]);
        console.log(
          `${count} documents are now in the database too, and equal to those of ${storeFile(folder)}`,
        );
      } finally {
        await to.close();
        await from.close();
      }
    });
}

/*
 * Adds two commands to the command line: one copies the data into the folder of backups, the other
 * puts such a copy back in its place. Backing up goes through the opened store, while restoring
 * opens none and works on the data folder itself. Both refuse when the data lies in PostgreSQL.
 */
import { existsSync, readdirSync } from "node:fs";
import { join, resolve } from "node:path";
import { openStoredData } from "imports/manage/data";
import { setting } from "korvessa-platform/settings";
import { requireAccess } from "korvessa-platform/store/access";
import { backUp, restore } from "korvessa-platform/store/backup";
import { Store } from "korvessa-platform/store/store";
import type { CommandType } from "korvessa-vendor/commander";

/**
 * An empty DATA_DIR counts as none and gives "data". openStoredData has the same rule, so both
 * commands mean the same folder.
 */
const dataFolder = (): string => process.env["DATA_DIR"] || "data";

function backupFolder(): string {
  const named = setting("backupFolder");
  return typeof named === "string" && named !== "" ? named : join(dataFolder(), "backups");
}

/** The file of a backup that is named by its path, or as it lies in the folder of backups. */
function findBackup(named: string): string {
  const folder = backupFolder();
  // The name as typed is tried first, from the working directory: a monday.db there wins over
  // backups/monday.db.
  const found = [named, join(folder, named)].find((path) => existsSync(path));
  if (found !== undefined) return found;
  // Without this check a missing folder would fail in readdirSync, instead of giving the message
  // with an empty list.
  const names = existsSync(folder) ? readdirSync(folder).toSorted() : [];
  throw new Error([`There is no backup "${named}". In ${resolve(folder)} there are:`, ...names].join("\n  "));
}

export function makeBackup(program: CommandType): void {
  program
    .command("backup")
    .description("backs the data up now, beside the daily backups")
    .action(async () => {
      const store = await openStoredData();
      if (!(store instanceof Store))
        throw new Error("The data lies in a PostgreSQL database: back it up there, with pg_dump.");
      console.log(`The backup is ${resolve(await backUp(store, { folder: backupFolder() }))}`);
    });
}

export function restoreBackup(program: CommandType): void {
  program
    .command("restore")
    .description("puts a backup in the place of the data, while no server runs")
    .argument("<backup>", "its file, or its name in the folder of backups")
    .action(async (named: string) => {
      if (setting("databaseUrl"))
        throw new Error(
          "The data lies in the PostgreSQL database of the setting databaseUrl: restore it there.",
        );
      requireAccess(dataFolder());
      // Looked up before restore runs, so that a misspelt name ends the command with the data
      // untouched.
      const backup = findBackup(named);
      await restore(backup, dataFolder());
      console.log(`The data in ${dataFolder()} is now that of ${backup}`);
    });
}

/*
 * Adds the command that restores a backup into the data folder, and reports it once that is done.
 */
import { restore } from "korvessa-platform/store/backup";
import type { CommandType } from "korvessa-vendor/commander";

export function restoreBackup(program: CommandType): void {
  program
    .command("restore")
    .description("puts a backup in the place of the data, while no server runs")
    .argument("<backup>", "its file, in the folder of backups")
    .action(async (backup: string) => {
      // With || an empty DATA_DIR also falls back to "data", which ?? would not do.
      const folder = process.env["DATA_DIR"] || "data";
      await restore(backup, folder);
      console.log(`The data in ${folder} is now that of ${backup}`);
    });
}

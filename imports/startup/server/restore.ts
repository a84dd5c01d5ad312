/** `node dist/server/restore.js BACKUP`: puts a backup in the place of the data, while no server runs. */
import { restore } from "korvessa-platform/store/backup";

const [, , backup] = process.argv;
const folder = process.env["DATA_DIR"] || "data";

if (backup) {
  await restore(backup, folder);
  console.log(`The data in ${folder} is now that of ${backup}`);
} else {
  console.error("Name the backup: its file lies in the folder of backups");
  process.exitCode = 1;
}

import { constants, existsSync } from "node:fs";
import { copyFile, link, mkdir, open, readdir, rename, rm } from "node:fs/promises";
import { basename, dirname, join } from "node:path";
import { keepPrivate, makeDataFolder } from "korvessa-platform/store/access";
import { isAlive } from "korvessa-platform/store/alive";
import { DAMAGED, isDamaged } from "korvessa-platform/store/damage";
import { Engine, IN_MEMORY, isBusy } from "korvessa-platform/store/engine";
import { type Store, storeFile } from "korvessa-platform/store/store";

export type BackupOptions = Readonly<{
  /** Where backups lie: beside the data unless another disk is named. */
  folder?: string;
  /** How many are kept. */
  keep?: number;
}>;

const KEPT = 7;
const HOUR = 3_600_000;
/** Whether a backup is due is asked once an hour: this makes it one a day. */
const DUE_AFTER = 23.5 * HOUR;
const BACKUP_NAME = /^store-[\dTZ-]+\.db$/;
/** Ends with the id of the process that makes the backup. Beside it the database keeps a journal. */
const UNFINISHED_NAME = /^store-[\dTZ-]+\.db\.(\d+)(?:-journal)?$/;
const LAST_BACKUP = "last backup";

async function flush(path: string): Promise<void> {
  const file = await open(path, "r");
  try {
    await file.sync();
  } finally {
    await file.close();
  }
}

/** Copies all data, as it is at one moment, while everybody goes on working. Answers the backup's file. */
export async function backUp(store: Store, options: BackupOptions = {}): Promise<string> {
  const { folder = join(store.options.folder, "backups"), keep = KEPT } = options;
  await mkdir(folder, { recursive: true, mode: 0o700 });
  const file = join(folder, `store-${new Date().toISOString().replaceAll(/[:.]/g, "-")}.db`);
  const unfinished = `${file}.${process.pid}`;
  try {
    // The operator may have made the folder, open to others. The copy fills an empty file, which keeps its rights.
    keepPrivate(unfinished);
    await store.reader.copyTo(unfinished);
    await flush(unfinished);
    await rename(unfinished, file);
    await flush(folder);
  } finally {
    await rm(unfinished, { force: true });
  }
  const names = await readdir(folder);
  const all = names.filter((name) => BACKUP_NAME.test(name)).toSorted();
  // Those from the future were made while the clock was ahead: this one is newer.
  const next = all.indexOf(basename(file)) + 1;
  const old = [...all.slice(next), ...all.slice(0, next)].slice(0, -keep);
  for (const name of [...old, ...names.filter(isAbandoned)]) await rm(join(folder, name), { force: true });
  return file;
}

/** Whether a process was ended while it made this backup. */
function isAbandoned(name: string): boolean {
  const maker = UNFINISHED_NAME.exec(name)?.[1];
  return maker !== undefined && !isAlive(Number(maker));
}

/** Takes the day's backup for all processes of this store, unless one of them has, or has begun within the hour. */
async function backUpWhenDue(store: Store, options: BackupOptions): Promise<void> {
  const { engine } = store;
  const now = Date.now();
  const note = (time: number) =>
    engine.run("INSERT OR REPLACE INTO marks (name, position) VALUES (?, ?)", [LAST_BACKUP, time]);
  const isDue = store.atomic(() => {
    const last = Number(engine.first("SELECT position FROM marks WHERE name = ?", [LAST_BACKUP])?.[0] ?? 0);
    // One from the future was made while the clock was ahead.
    if (Math.abs(now - last) < DUE_AFTER) return false;
    // When this one fails, or its process ends, the next hour tries again.
    note(now - DUE_AFTER + HOUR / 2);
    return true;
  });
  if (!isDue) return;
  await backUp(store, options);
  store.atomic(() => note(now));
}

/** Backs up once a day from now on. Answers the function that ends it. */
export function backUpDaily(store: Store, options: BackupOptions = {}): () => void {
  const look = () =>
    void backUpWhenDue(store, options).catch((error: unknown) =>
      console.error("The backup failed:", isDamaged(error) ? DAMAGED : error),
    );
  const timer = setInterval(look, HOUR).unref();
  look();
  return () => clearInterval(timer);
}

/** Refuses a copy of a backup that is damaged or holds something else. */
function checkBackup(copy: string, backup: string): void {
  const engine = new Engine(copy);
  try {
    const result = engine.first("PRAGMA quick_check")?.[0];
    if (result !== "ok") throw new Error(`it is damaged, ${String(result)}`);
    engine.first("SELECT count(*) FROM collections");
  } catch (error) {
    const why = error instanceof Error ? error.message : String(error);
    throw new Error(`"${backup}" is no backup that can be restored: ${why}`, { cause: error });
  } finally {
    engine.close();
  }
}

/** Brings all data into its file. Refuses data that somebody uses. */
export function endLog(file: string): void {
  const engine = new Engine(file, 0);
  try {
    // Only who is alone can end the write-ahead log; what it holds is then in the file.
    engine.first("PRAGMA journal_mode = DELETE");
  } catch (error) {
    // Damaged data is what a backup is there for.
    if (isDamaged(error)) return;
    if (!isBusy(error)) throw error;
    throw new Error(`The data in ${dirname(file)} is in use: stop the server first`, {
      cause: error,
    });
  } finally {
    engine.close();
  }
}

/** Puts a file in the place of the present data, which keeps another name. At every moment one of them is there. */
async function replaceData(file: string, copy: string): Promise<void> {
  const aside = `${file}.before-${Date.now()}`;
  if (existsSync(file)) {
    endLog(file);
    // Some disks know no second names. There the data goes aside at once.
    await link(file, aside).catch(() => rename(file, aside));
  }
  // The log of lost or damaged data is still there. The database would take it for that of the new file.
  for (const log of ["-wal", "-journal"]) if (existsSync(file + log)) await rename(file + log, aside + log);
  await rm(`${file}-shm`, { force: true });
  await rename(copy, file);
}

/** Puts a backup in the place of a folder's data, which stays beside it under another name. */
export async function restore(backup: string, folder: string): Promise<void> {
  if (folder === IN_MEMORY) throw new Error("A backup is restored into a folder");
  makeDataFolder(folder);
  const file = storeFile(folder);
  const copy = `${file}.restored`;
  await copyFile(backup, copy, constants.COPYFILE_FICLONE);
  try {
    checkBackup(copy, backup);
    await flush(copy);
    await replaceData(file, copy);
    await flush(folder);
  } finally {
    await rm(copy, { force: true });
  }
}

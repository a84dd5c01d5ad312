import { createHash } from "node:crypto";
import { existsSync, mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { join, resolve } from "node:path";
import { DocumentCollection } from "korvessa-platform/collection/collection";
import { atomic } from "korvessa-platform/collection/tables";
import { randomId } from "korvessa-platform/random";
import { setting } from "korvessa-platform/settings";
import { hasFileService, ownFiles } from "korvessa-utilities/lib/files/own-files";

/** What all servers of one database must have in common, as the first one had it. */
type CommonGround = Readonly<{ _id: string; secretsKey: string; uploads?: string }>;

const installation = new DocumentCollection<CommonGround>("installation");
const ID = "common";
/** The embedded store keeps its first key under a name of its own: moved to a database, it would keep all servers out. */
const FIRST_KEY = "key";

const digest = (text: string): string => createHash("sha256").update(`installation ${text}`).digest("hex");

const keyDigest = (): string => digest(JSON.stringify(setting("secretsKey")));

/**
 * Tells an operator who has moved or restored the data that its key is missing. A store that cannot be written does not
 * learn its key yet.
 */
export function warnOfOtherKey(isWritable: () => boolean): void {
  const known = installation.findOne(FIRST_KEY);
  if (!known && !isWritable()) return;
  const secretsKey = keyDigest();
  const first =
    known ??
    atomic(
      () =>
        installation.findOne(FIRST_KEY) ?? {
          _id: installation.insert({ _id: FIRST_KEY, secretsKey }),
          secretsKey,
        },
    );
  if (first.secretsKey !== secretsKey)
    console.warn(
      "The encryption key is not the one with which this data was written. Put the former file secrets.key, or the former setting secretsKey, back: without it QR codes, links to calendars and connections to outside systems do not work.",
    );
}

/** The same for the files that members have uploaded: no backup holds them. */
export function warnOfMissingUploads(folder: string): void {
  const uploads = resolve(folder, "uploads");
  if (!existsSync(uploads) && ownFiles.find({}, { limit: 1 }).count() > 0)
    console.warn(
      `The pictures and files that were uploaded are missing: copy the folder "uploads" from where this data comes to ${uploads}`,
    );
}

/** The name that the first server has left in the folder of uploads. */
function readMark(file: string): string | undefined {
  try {
    return readFileSync(file, "utf8");
  } catch (error) {
    if (error instanceof Error && "code" in error && error.code === "ENOENT") return undefined;
    throw error;
  }
}

/**
 * Refuses to serve where a server on another machine would silently do something else: it could not read the stored
 * secrets, or would not find the files that members have uploaded.
 */
export function checkCommonGround(folder: string): void {
  const secretsKey = keyDigest();
  const uploadsFolder = join(folder, "uploads");
  const mark = join(uploadsFolder, ".installation");
  const present = hasFileService() ? undefined : readMark(mark);
  const common = atomic(() => {
    const known = installation.findOne(ID);
    if (!known) installation.insert({ _id: ID, secretsKey });
    if (known?.uploads || hasFileService()) return known;
    const uploads = present ?? randomId();
    installation.update(ID, { $set: { uploads } });
    mkdirSync(uploadsFolder, { recursive: true, mode: 0o700 });
    writeFileSync(mark, uploads, { mode: 0o600 });
    return { _id: ID, secretsKey, ...known, uploads };
  });
  if (common && common.secretsKey !== secretsKey)
    throw new Error(
      "The setting secretsKey is not that of the other servers on this database: the stored secrets could not be read",
    );
  if (!hasFileService() && common?.uploads !== readMark(mark))
    throw new Error(
      `${uploadsFolder} is not the folder in which the other servers on this database keep uploads: mount theirs there, or set a file service`,
    );
}

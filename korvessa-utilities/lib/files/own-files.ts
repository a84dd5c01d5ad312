import { DocumentCollection } from "korvessa-platform/collection/collection";
import { atomic } from "korvessa-platform/collection/tables";
import type { Document, Selector } from "korvessa-platform/documents/types";
import { settings } from "korvessa-platform/settings";
import { textOf } from "korvessa-utilities/common/operation";
import { JOB_TYPES } from "korvessa-utilities/constants/jobs/types";
import createJob from "korvessa-utilities/lib/ddp/remote/create-job";
import { type Upload, UPLOADS_PATH } from "korvessa-utilities/lib/files/upload-path";

/**
 * Uploads in an installation without a file service. The server keeps them itself, under addresses that are built as
 * the service's: the last segment is the file's handle, and what is to be done to it stands before.
 */

export type OwnFile = Readonly<{
  /** The handle, which nobody can guess. Whoever has it may read the file. */
  _id: string;
  userId: string;
  filename: string;
  mimetype: string;
  size: number;
  createdAt: Date;
  /** Since when it may be of no use any more. A job finds out. */
  leftAt?: Date;
}>;

export const ownFiles = new DocumentCollection<OwnFile>("uploads", {
  indexes: { value: [["userId", "createdAt"], ["leftAt"]] },
});

export const hasFileService = (): boolean => Boolean(textOf(settings.public, "filepickerKey"));

/** The address is a path: it holds at every host of the installation, and when it gets another one. */
export const toUpload = ({ _id, filename, mimetype, size }: OwnFile): Upload => ({
  url: `${UPLOADS_PATH}/${_id}`,
  filename,
  mimetype,
  size,
});

const UPLOAD = new RegExp(`^(?:https?://[^/\\s]+)?${UPLOADS_PATH}/([\\w-]+)$`);

/** The upload that has this address, whichever host it names, if any: nobody guesses a handle. */
export function findUpload(url = ""): Upload | undefined {
  const [, handle] = UPLOAD.exec(url) ?? [];
  const file = handle && ownFiles.findOne(handle);
  return file ? toUpload(file) : undefined;
}

/** The handles of the uploads that a record names, in whatever text or address. Some may be other secrets. */
export function handlesIn(record: Document): string[] {
  const text = JSON.stringify(record);
  return text.includes(`${UPLOADS_PATH}/`) ? (text.match(/[\w-]{43,}/g) ?? []) : [];
}

const HOUR = 3_600_000;

/** Has the server look, after so many milliseconds, which of the files that were left nobody names any more. */
export function clearUpLater(delay: number): void {
  const retry = { wait: 60_000, backoff: "exponential" } as const;
  createJob({ type: JOB_TYPES.CLEANUP_FILES, options: { delay, retry } });
}

/** For files that records name which go: they are removed soon, where no other record names them. */
export function leaveFilesOf(records: readonly Document[]): void {
  const handles = records.flatMap(handlesIn);
  if (handles.length > 0) leaveFiles({ _id: { $in: handles } });
}

/** The same for files that are chosen otherwise, as by who has sent them. */
export function leaveFiles(selector: Selector): void {
  atomic(
    () => {
      if (ownFiles.find(selector, { limit: 1 }).count() === 0) return;
      // Whoever was the first has asked for the job.
      const recently = { leftAt: { $gt: new Date(Date.now() - HOUR) } };
      if (ownFiles.find(recently, { limit: 1 }).count() === 0) clearUpLater(5000);
      ownFiles.update(selector, { $set: { leftAt: new Date() } }, { multi: true });
    },
    { mayRepeat: true },
  );
}

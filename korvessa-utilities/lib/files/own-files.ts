import { DocumentCollection } from "korvessa-platform/collection/collection";
import { settings } from "korvessa-platform/settings";
import { textOf } from "korvessa-utilities/common/operation";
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
}>;

export const ownFiles = new DocumentCollection<OwnFile>("uploads", {
  indexes: { value: [["userId", "createdAt"]] },
});

export const hasFileService = (): boolean => Boolean(textOf(settings.public, "filepickerKey"));

export function toUpload({ _id, filename, mimetype, size }: OwnFile): Upload {
  const path = `${UPLOADS_PATH}/${_id}`;
  const host = textOf(settings.public, "appHost");
  return { url: host ? new URL(path, host).href : path, filename, mimetype, size };
}

/** The upload that has this address. */
export function findUpload(url: string | undefined): Upload | undefined {
  const file = ownFiles.findOne(url?.split("/").at(-1) ?? "");
  const upload = file && toUpload(file);
  return upload?.url === url ? upload : undefined;
}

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

/** Where this server takes and gives uploads, when it keeps them itself. */
export { UPLOADS_PATH } from "korvessa-platform/client/server-address";

/** This server takes no larger file, in bytes. */
export const LARGEST_UPLOAD = 200 * 1024 * 1024;

/** What a file record holds of an upload. */
export type Upload = Readonly<{ url: string; filename: string; mimetype: string; size: number }>;

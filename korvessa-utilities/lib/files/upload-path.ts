/** Where this server takes and gives uploads, when it keeps them itself. */
export const UPLOADS_PATH = "/uploads";

/** What a file record holds of an upload. */
export type Upload = Readonly<{ url: string; filename: string; mimetype: string; size: number }>;

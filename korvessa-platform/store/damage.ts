/** Whether a file holds no database, or one with parts that cannot be read. */
export const isDamaged = (error: unknown): boolean =>
  error instanceof Error && "code" in error && /^SQLITE_(CORRUPT|NOTADB)/.test(String(error.code));

/** What to do then. */
export const DAMAGED =
  'The stored data is damaged. Stop the servers, put a backup in its place with "npm run manage -- restore BACKUP", and start them again.';

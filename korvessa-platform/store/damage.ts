/** By what the database says: its codes do not reach the thread that has asked another one. */
const SAID = /^(database disk image is malformed$|file is not a database$|malformed database schema )/;

/** Whether a file holds no database, or one with parts that cannot be read. */
export const isDamaged = (error: unknown): boolean => error instanceof Error && SAID.test(error.message);

/** What to do then. */
export const DAMAGED =
  'The stored data is damaged. Stop the servers, put a backup in its place with "npm run manage -- restore BACKUP", and start them again.';

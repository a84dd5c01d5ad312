import { logger } from "korvessa-utilities/common/console";

const channel = logger("importer");

/** What the synchronisation tells those who run the installation. Their lines name records, never settings or secrets. */
export const webhookLog = {
  log: (message: string, ...details: unknown[]): void => channel.log(message, ...details),
  error: (message: string, ...details: unknown[]): void => channel.error(message, ...details),
};

export const reasonOf = (error: unknown): string => (error instanceof Error ? error.message : String(error));

/**
 * From here on one reader's error must not end what all others are doing. The process that reads the log may end first:
 * that its lines cannot be written must not become the next line of the log, and so on for ever.
 */
export function outliveErrors(): void {
  for (const output of [process.stdout, process.stderr]) output.on("error", () => undefined);
  for (const event of ["uncaughtException", "unhandledRejection"])
    process.on(event, (error) => console.error("Nobody has handled this error:", error));
}

const isPlain = (error: Error): boolean =>
  Object.getPrototypeOf(error) === Error.prototype || "code" in error;

/** Why a process cannot start. A fault of the program comes with its trace; what an operator can mend needs none. */
function explainFailure(error: unknown): string {
  if (!(error instanceof Error)) return String(error);
  if ("code" in error && error.code === "EADDRINUSE" && "port" in error)
    return `The port ${String(error.port)} is taken by another program, or this one runs already. PORT names another port.`;
  return isPlain(error) ? error.message : (error.stack ?? error.message);
}

/** Runs what a process begins with. When it fails, the process says why and ends. */
export async function begin(work: () => Promise<unknown>): Promise<void> {
  try {
    await work();
  } catch (error) {
    console.error(explainFailure(error));
    process.exit(1);
  }
}

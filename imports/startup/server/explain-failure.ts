import { DAMAGED, isDamaged } from "korvessa-platform/store/damage";

const isPlain = (error: Error): boolean =>
  Object.getPrototypeOf(error) === Error.prototype || "code" in error;

/** What the system says of an address at which it cannot listen. */
const UNREACHABLE: ReadonlySet<string> = new Set(["EADDRNOTAVAIL", "ENOTFOUND", "EAI_AGAIN"]);

/** Why a process cannot start. A fault of the program comes with its trace; what an operator can mend needs none. */
function explainFailure(error: unknown): string {
  if (!(error instanceof Error)) return String(error);
  if ("code" in error && error.code === "EADDRINUSE" && "port" in error)
    return `The port ${String(error.port)} is taken by another program, or this one runs already. PORT names another port.`;
  if ("code" in error && error.code === "EACCES" && "port" in error)
    return `The port ${String(error.port)} is closed to this user. PORT names another port, above 1023; a proxy can lead there.`;
  const { HOST } = process.env;
  if (HOST && "code" in error && UNREACHABLE.has(String(error.code)) && error.message.includes(HOST))
    return `HOST is "${HOST}", which is no network address of this machine. Leave it out, or name one as in 0.0.0.0.`;
  if (isDamaged(error)) return DAMAGED;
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

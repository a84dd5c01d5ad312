import { oldConsoleMethods } from "./helpers";
import { Logger } from "./logger";
import { shouldEnableClientSideSend } from "./utils";

/** Each console operation with the Logger's that hears of it. */
const HEARD_AS = { log: "info", debug: "debug", info: "info", warn: "warn", error: "error" } as const;

const names = ["log", "debug", "info", "warn", "error"] as const;

let isTelling = false;

/** Lets the Logger hear what any code writes to the console. The console shows it as before. */
export function captureConsole(): void {
  for (const name of names) {
    console[name] = (message?: unknown, ...values: unknown[]) => {
      // What the Logger itself writes to the console while it is told something would come back to it for ever.
      if (!isTelling && shouldEnableClientSideSend()) {
        isTelling = true;
        try {
          Logger[HEARD_AS[name]](message, ...values);
        } catch {
          oldConsoleMethods.error("No logger");
        } finally {
          isTelling = false;
        }
      }
      oldConsoleMethods[name](message, ...values);
    };
  }
}

import { afterAll, expect, onTestFinished } from "vitest";

/** Cleans up after the running test; what is made for a whole file goes with the file's last one. */
export function afterwards(cleanUp: () => unknown): void {
  if (expect.getState().currentTestName === undefined) afterAll(async () => void (await cleanUp()));
  else onTestFinished(async () => void (await cleanUp()));
}

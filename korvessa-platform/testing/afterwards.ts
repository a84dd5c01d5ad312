import { afterAll, expect, onTestFinished } from "vitest";

/** Cleans up after the running test; what is made for a whole file goes with the file's last one. */
export function afterwards(cleanUp: () => unknown): void {
  const clean = async (): Promise<void> => {
    await cleanUp();
  };
  if (expect.getState().currentTestName === undefined) afterAll(clean);
  else onTestFinished(clean);
}

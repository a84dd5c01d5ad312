import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { keepDocumentsIn } from "korvessa-platform/collection/tables";
import { type Store, type StoreOptions, openStore } from "korvessa-platform/store/store";
import { afterAll, expect, onTestFinished } from "vitest";

/** Cleans up after the running test; what is made for a whole file goes with the file's last one. */
function afterwards(cleanUp: () => void | Promise<void>): void {
  if (expect.getState().currentTestName === undefined) afterAll(cleanUp);
  else onTestFinished(cleanUp);
}

/** A folder that goes with the test. */
export function testFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), "korvessa-"));
  afterwards(() => rmSync(folder, { recursive: true, force: true, maxRetries: 10 }));
  return folder;
}

/** An empty store in a folder of its own for the running test or the file, whose collections keep their documents in it. */
export function testStore(options: Partial<StoreOptions> = {}): Store {
  const store = openStore({ folder: options.folder ?? testFolder(), ...options });
  afterwards(() => store.close());
  keepDocumentsIn(store);
  return store;
}

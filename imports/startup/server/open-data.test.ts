/*
 * Loads the modules so that their collections are registered, opens the data in a fresh folder and
 * then stops the file from growing. Reading must still work for each registered collection.
 */
import "imports/startup/server/modules";
import { openData } from "imports/startup/server/open-data";
import { registeredCollections } from "korvessa-platform/collection/registry";
import { testFolder } from "korvessa-platform/store/testing";
import { expect, onTestFinished, test } from "vitest";

test("while the disk is full, lists that nobody has opened before are empty, and no error", async () => {
  const store = await openData(testFolder());
  onTestFinished(() => store.close());
  const { engine } = store.open("communities");
  // The file may not grow by a single page.
  engine.first("PRAGMA max_page_count = 1", []);
  // Proves that the limit holds: a table that was not made before cannot be made now.
  expect(() => store.open("something-new")).toThrow();
  for (const collection of registeredCollections())
    expect([collection._name, collection.find({}).count()]).toEqual([collection._name, 0]);
});

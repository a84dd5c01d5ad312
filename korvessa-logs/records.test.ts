/*
 * Follows one warning from the Logger through write to a log target, then checks the line that
 * recordToText makes of it.
 */
import { expect, test } from "vitest";
import { Logger, addLogTarget } from "korvessa-logs/index";
import type { LogRecord } from "korvessa-logs/index";
import { recordToText } from "korvessa-logs/records";

test("a record carries the scope as it was built up, and no secrets, as one line", () => {
  const records: LogRecord[] = [];
  const stop = addLogTarget((record) => records.push(record));
  Logger.setScope({ id: "p1" });
  Logger.setOnScope("communityId", "c1");
  // A bigint makes JSON.stringify throw, and self leads back to the error, so both need
  // recordToText's replacer.
  const error = new Error("outer", { cause: { password: "hidden", list: [1n] } });
  Object.assign(error, { self: error });
  Logger.warn("it failed", error);
  // The next record has to miss the array, which stays at one.
  stop();
  Logger.info("not heard any more");

  expect(records).toHaveLength(1);
  const [record] = records;
  const text = record ? recordToText(record) : "";
  expect(text).not.toMatch(/\n|hidden/);
  expect(JSON.parse(text)).toMatchObject({
    level: "warn",
    message: "it failed",
    scope: { id: "p1", communityId: "c1" },
    values: [{ message: "outer", self: "[Circular]", cause: { list: ["1"] } }],
  });
});

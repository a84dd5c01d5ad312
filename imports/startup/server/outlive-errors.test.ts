/*
 * Runs a server as a process of its own, makes it fail once its outputs are cut off, and waits for
 * its report that it is calm.
 */
import { fork } from "node:child_process";
import { once } from "node:events";
import { afterwards } from "korvessa-platform/testing/afterwards";
import { expect, test } from "vitest";

test("a server goes on after an error, and comes to rest when nobody reads its log any more", async () => {
  const program = "imports/startup/server/testing/failing-process.ts";
  const server = fork("scripts/run.mjs", [program], { silent: true });
  afterwards(() => void server.kill("SIGKILL"));
  await once(server, "message");
  // With both reading ends closed, the line about the coming error cannot be written either.
  server.stdout?.destroy();
  server.stderr?.destroy();
  server.send("fail");
  const [state] = await once(server, "message");
  expect(state).toEqual({ isCalm: true });
});

/*
 * Starts a server with the API setting on and calls one method three ways: directly in the
 * process, from a client that has not shown the secret, and from the same client once it has.
 */
import { afterAll, expect, test, vi } from "vitest";
import { ValidatedMethod } from "./validated-method";
import { startTestServer } from "korvessa-platform/protocol/testing/test-server";
import { PlainClient } from "korvessa-platform/protocol/testing/plain-client";

vi.hoisted(() => (globalThis.korvessaSettings = { apiSecretKey: "the secret", public: { isApi: true } }));

const server = await startTestServer();
afterAll(() => server.stop());

const work = new ValidatedMethod({
  name: "work",
  validate: null,
  authorizable: { loggedInOnly: true },
  run: () => true,
});

test("the API server works for itself and for servers that know its secret", async () => {
  expect(work.call({})).toBe(true);
  const client = await PlainClient.open(server.http);
  expect(await client.call("work")).toMatchObject({ error: { error: "permission-denied" } });
  // The object has the shape of a query condition, which must not pass for a matching text.
  for (const secretKey of [undefined, "", "wrong", { $ne: "" }])
    expect(await client.call("api.trust", { secretKey })).toMatchObject({
      error: { error: "permission-denied" },
    });
  // Trust outlasts this call: the next one sends no secret.
  await client.call("api.trust", { secretKey: "the secret" });
  expect(await client.call("work")).toMatchObject({ result: true });
  client.close();
});

/*
 * Checks that an upload is bounded by its silence, not by its whole length. The mock shortens the
 * limit for a request, and the test itself the idle time, so both cases end soon.
 */
import { once } from "node:events";
import { request } from "node:http";
import type * as Http from "node:http";
import type { RequestListener, ServerOptions } from "node:http";
import { setTimeout as wait } from "node:timers/promises";
import { expect, test, vi } from "vitest";
import { readBody, route } from "korvessa-platform/web/routes";
import { openTestWebServer } from "korvessa-platform/web/testing-server";

/** The limit for a whole request, a thousandth of the one in force, so that half a second stands for eight minutes. */
vi.mock("node:http", async (original) => {
  const http = await original<typeof Http>();
  const createServer = (options: ServerOptions, listener: RequestListener) => {
    const requestTimeout = (options.requestTimeout ?? http.createServer().requestTimeout) / 1000;
    // Node refuses a limit for the headers above that for the whole request, so they become equal;
    // with 0, which means no limit, the given one stays.
    const headersTimeout = requestTimeout || options.headersTimeout;
    return http.createServer(
      { ...options, requestTimeout, headersTimeout, connectionsCheckingInterval: 10 },
      listener,
    );
  };
  return { ...http, createServer };
});

test("an upload may take as long as it needs, and one that stands still is ended", async () => {
  route("POST", "/film", async (asked, response) => void response.end(`${(await readBody(asked)).length}`));
  const { port, server } = await openTestWebServer();
  // Without a shared agent each upload opens its own connection: a changed idle time holds only
  // for later ones.
  const upload = () => request({ port, path: "/film", method: "POST", agent: false });

  const slow = upload();
  const answered = once(slow, "response");
  // Ten parts 50 ms apart take about 500 ms, more than Node's default of 300,000 ms, which the
  // mock makes 300.
  for (let part = 0; part < 10; part++) {
    slow.write("0123456789");
    await wait(50);
  }
  slow.end();
  const [{ statusCode }] = await answered;
  expect(statusCode).toBe(200);

  server.setTimeout(server.timeout / 1000);
  const still = upload();
  still.write("0123456789");
  const [error] = await once(still, "error");
  expect(error).toMatchObject({ code: "ECONNRESET" });
});

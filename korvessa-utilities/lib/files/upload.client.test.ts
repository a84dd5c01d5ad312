/*
 * Uploads a small file from an emulated page to a local HTTP server, first without a session and
 * then with one in the local storage. The server must listen before the page can be given its
 * address. It answers with what it received, so the result shows which name, type and size were
 * sent.
 */
import { once } from "node:events";
import { createServer } from "node:http";
import type { JSDOM } from "jsdom";
import { SESSION_KEY } from "korvessa-platform/accounts/login-session";
import { uploadFile } from "korvessa-utilities/lib/files/upload";
import { afterAll, expect, test } from "vitest";

/** Answers what it was sent, unless nobody is signed in. The emulated page keeps the origin that it began with. */
const server = createServer((request, response) => {
  response.setHeader("Access-Control-Allow-Origin", "*");
  response.setHeader("Access-Control-Allow-Headers", "Authorization, Content-Type");
  let size = 0;
  request.on("data", (part: Buffer) => (size += part.length));
  request.on("end", () => {
    const { url = "", headers, method } = request;
    // The Authorization header makes a request across origins ask first with OPTIONS, which
    // carries no token and so is answered before the check.
    if (method === "OPTIONS") return response.end();
    if (headers.authorization !== "Bearer mine")
      return response.writeHead(401, { "Content-Type": "text/plain; charset=utf-8" }).end("Please sign in\n");
    const filename = new URL(url, "http://server").searchParams.get("name");
    return response.end(JSON.stringify({ url, filename, mimetype: headers["content-type"], size }));
  });
}).listen(0, "127.0.0.1");
await once(server, "listening");
afterAll(() => void server.close());

declare const jsdom: JSDOM;
jsdom.reconfigure({ url: `http://127.0.0.1:${Object(server.address()).port}/` });

test("a file goes to the server as who is signed in, and a refusal says why", async () => {
  const file = new File(["picture"], "Ä&b.png", { type: "image/png" });
  // The anchors show that the line break after the server's words is trimmed.
  await expect(uploadFile(file)).rejects.toThrow(/^Please sign in$/);
  localStorage.setItem(SESSION_KEY, JSON.stringify({ id: "me", token: "mine" }));
  expect(await uploadFile(file)).toMatchObject({ filename: "Ä&b.png", mimetype: "image/png", size: 7 });
});

/*
 * Starts a real web server on a free port, over a small client build in a temporary folder, and
 * asks it through HTTP requests and bare sockets. Most tests share that one server; those that
 * need other settings, or that stop it, start their own. Routes and page steps are kept by their
 * modules, not by a server, so what one test adds is still there for the tests after it and
 * answers on the other servers too. Steps that could disturb others therefore look at the path
 * first.
 */
import { copyFileSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { request } from "node:http";
import type { IncomingHttpHeaders } from "node:http";
import { connect } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { brotliDecompressSync, gunzipSync } from "node:zlib";
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from "vitest";
import { onHealthCheck } from "korvessa-platform/web/health";
import { settings } from "korvessa-platform/settings";
import { onPage, toScriptValue } from "korvessa-platform/web/page";
import { readBody, route } from "korvessa-platform/web/routes";
import { redirect } from "korvessa-platform/web/respond";
import { startWebServer } from "korvessa-platform/web/server";
import type { WebServer } from "korvessa-platform/web/server";

// Hoisted, so that the global is there before the imported modules are evaluated. The title would
// end the settings' script element if it were written unescaped, and "hidden" stands outside of
// "public", so that no page may show it.
vi.hoisted(() => {
  globalThis.korvessaSettings = { secret: "hidden", public: { title: "</script><script>alert(1)</script>" } };
});

/**
 * 200 times 25 ASCII characters: its length of 5000 is also its size in bytes, which the HEAD
 * request below relies on.
 */
const SCRIPT = "console.log('a script');\n".repeat(200);
const FAILURE = "<p>Back soon</p>";
const folder = mkdtempSync(join(tmpdir(), "korvessa-web-"));
const clientFolder = join(folder, "client");
let web: WebServer;

beforeAll(async () => {
  for (const name of [".vite", "assets", "earlier"]) mkdirSync(join(clientFolder, name), { recursive: true });
  // The two chunks import each other, so the walk through the manifest has to stop at a file that
  // it has already seen. The main file is met first and becomes the script; the part is only
  // preloaded, and is never written to the disk.
  const manifest = {
    "main.tsx": {
      file: "assets/main-1.js",
      isEntry: true,
      imports: ["_part.js"],
      css: ["assets/main-1.css"],
    },
    "_part.js": { file: "assets/part-1.js", imports: ["main.tsx"] },
  };
  writeFileSync(join(clientFolder, ".vite/manifest.json"), JSON.stringify(manifest));
  writeFileSync(join(clientFolder, "assets/main-1.js"), SCRIPT);
  // Lies only in this folder, but is asked for below as "/assets/main-0.js".
  writeFileSync(join(clientFolder, "earlier/main-0.js"), SCRIPT);
  writeFileSync(join(clientFolder, "a b.txt"), "0123456789");
  writeFileSync(join(clientFolder, "empty.txt"), "");
  // The source path is relative, so the tests have to run from the folder that holds "public".
  copyFileSync("public/cookie-test.html", join(clientFolder, "cookie-test.html"));
  // One level above the client's folder: a path that climbs out of it would find this text.
  writeFileSync(join(folder, "secret.txt"), "outside");
  web = await startWebServer({ port: 0, clientFolder, failurePage: FAILURE });
});

afterAll(async () => {
  await web.stop();
  rmSync(folder, { recursive: true });
});

type Reply = Readonly<{ status: number; headers: IncomingHttpHeaders; body: Buffer }>;

/** Sends the path as it is given; `fetch` would tidy it first. */
const ask = (path: string, headers: Record<string, string> = {}, method = "GET", body = ""): Promise<Reply> =>
  new Promise((resolve, reject) => {
    // Without a shared agent each request gets a connection of its own. On a common one
    // RequestQueue would make them wait for each other.
    const sent = request({ port: web.port, path, headers, method, agent: false }, (response) => {
      const chunks: Buffer[] = [];
      response.on("data", (chunk: Buffer) => chunks.push(chunk));
      response.on("end", () =>
        resolve({ status: response.statusCode ?? 0, headers: response.headers, body: Buffer.concat(chunks) }),
      );
    });
    sent.on("error", reject);
    sent.end(body);
  });

test("pages of every site may show the test of their cookies", async () => {
  const { headers, body } = await ask("/cookie-test.html");
  expect(headers["content-security-policy"]).not.toContain("frame-ancestors");
  expect(body.toString()).toContain("3pc.supported");
});

test("the page carries the public settings, unable to end their script, and loads the client", async () => {
  const { status, headers, body } = await ask("/agenda/monday?day=1", { accept: "text/html" });
  const html = body.toString();
  expect(status).toBe(200);
  expect(headers["x-content-type-options"]).toBe("nosniff");
  expect(headers["content-security-policy"]).toContain("frame-ancestors 'self'");
  expect(html).not.toContain("hidden");
  // Only the settings' element has no attributes. A title left unescaped would bring a second
  // match with its own script tag.
  expect(html.match(/<script>/g)).toHaveLength(1);
  expect(html).toContain('<link rel="stylesheet" href="/assets/main-1.css">');
  expect(html).toContain('<link rel="modulepreload" href="/assets/part-1.js">');
  expect(html).toContain('<script type="module" src="/assets/main-1.js"></script>');
  const value = { text: "</script>\u2028&<!--", number: 1 };
  // The escapes are also valid JSON, so parsing gives back the very same value.
  expect(toScriptValue(value)).not.toMatch(/[<>&\u2028]/);
  expect(JSON.parse(toScriptValue(value))).toEqual(value);
});

test("modules add to the head of a page, or send the browser elsewhere", async () => {
  // This step stays for all later pages. It goes on after the redirect is asked for; pageMaker
  // looks at the address only once the step has returned, and then drops what was added to the
  // head.
  onPage(({ request: { path, browser }, appendToHead, redirect: goTo }) => {
    if (path === "/old") goTo("https://elsewhere.example/ü\r\nSet-Cookie: a=b");
    appendToHead(`<meta name="browser" content="${browser.name}">`);
  });
  const { body } = await ask("/", { "user-agent": "Mozilla/5.0 (compatible; Googlebot/2.1)" });
  expect(body.toString()).toContain('content="googlebot"');
  const { status, headers } = await ask("/old?a=b");
  expect(status).toBe(302);
  // The ü is two bytes in UTF-8, C3 and BC; the line break becomes 0D and 0A, so that the cookie
  // stays a part of the address instead of being a header.
  expect(headers.location).toBe("https://elsewhere.example/%C3%BC%0D%0ASet-Cookie:%20a=b");
  expect(headers["set-cookie"]).toBeUndefined();
});

test("a page of an earlier build finds its files", async () => {
  expect((await ask("/assets/main-0.js")).status).toBe(200);
});

// A lone "%" cannot be decoded, "%ff" is not valid UTF-8, and "secret.txt" lacks the leading
// slash: these are bad requests, while a well-formed path that leads nowhere is merely not found.
// The last path has 8007 characters.
test.each([
  ["/../secret.txt", 404],
  ["/..%2fsecret.txt", 404],
  ["/%2e%2e/secret.txt", 404],
  ["/assets/../../secret.txt", 404],
  ["/..\\secret.txt", 404],
  ["/.vite/manifest.json", 404],
  ["/assets/missing.js", 404],
  ["/assets/%00", 400],
  ["/%", 400],
  ["/%ff", 400],
  ["secret.txt", 400],
  ["//elsewhere.example/a.txt", 404],
  [`/${"a/".repeat(4000)}b.txt`, 404],
])("%s reaches no file", async (path, status) => {
  const reply = await ask(path);
  expect(reply.status).toBe(status);
  // The status alone would not show whether the file's text went along with it.
  expect(reply.body.toString()).not.toContain("outside");
});

test("files are packed as the client can read them, kept for ever by their hash, and sent once", async () => {
  const path = "/assets/main-1.js";
  const packed = await ask(path, { "accept-encoding": "gzip, br" });
  expect(packed.headers).toMatchObject({ "content-encoding": "br", vary: "Accept-Encoding" });
  expect(packed.headers["cache-control"]).toContain("immutable");
  expect(brotliDecompressSync(packed.body).toString()).toBe(SCRIPT);
  // A quality of 0 refuses Brotli, so gzip has to be taken although Brotli is named first.
  const gzipped = await ask(path, { "accept-encoding": "br;q=0, gzip" });
  expect(gunzipSync(gzipped.body).toString()).toBe(SCRIPT);
  expect((await ask(path)).body.toString()).toBe(SCRIPT);
  // The tag is sent back with the encoding that it was given for, so the client's copy still holds
  // and no body follows.
  const again = await ask(path, { "accept-encoding": "br", "if-none-match": packed.headers.etag ?? "" });
  expect([again.status, again.body.length]).toEqual([304, 0]);
  // The head tells the size that a GET would send, 5000, though nothing follows it.
  const head = await ask(path, {}, "HEAD");
  expect([head.headers["content-length"], head.body.length]).toEqual([String(SCRIPT.length), 0]);
  expect((await ask("/empty.txt")).status).toBe(200);
});

// The file has ten bytes, 0 to 9. "-2" means the last two, so 8 to 9, and an end of 99 is cut to
// 9. A range that starts at 10, or asks for the last 0 bytes, has nothing to give: 416. A reversed
// range and a list of several are ignored, and the whole file is sent.
test.each([
  ["bytes=2-4", 206, "234", "bytes 2-4/10"],
  ["bytes=7-", 206, "789", "bytes 7-9/10"],
  ["bytes=-2", 206, "89", "bytes 8-9/10"],
  ["bytes=8-99", 206, "89", "bytes 8-9/10"],
  ["bytes=10-", 416, "", "bytes */10"],
  ["bytes=-0", 416, "", "bytes */10"],
  ["bytes=4-2", 200, "0123456789", undefined],
  ["bytes=0-1,3-4", 200, "0123456789", undefined],
])("the range %s gives %i", async (range, status, text, told) => {
  const { headers, body, ...reply } = await ask("/a%20b.txt", { range });
  expect([reply.status, body.toString(), headers["content-range"]]).toEqual([status, text, told]);
});

test("routes answer before files and pages, with decoded parts and a bounded body", async () => {
  // Keeps the expected failures out of the output, and lets the logged line be looked at below.
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  route(
    "GET",
    "/people/:id/card",
    ({ params, query }, response) => void response.end(`${params["id"]} ${query.get("size")}`),
  );
  route("POST", "/hook/*", async (asked, response) => {
    response.end(`${asked.params["*"]} ${(await readBody(asked, 10)).length}`);
  });
  route("GET", "/broken", () => {
    throw new Error("with a secret");
  });
  route("GET", "/elsewhere", (_request, response) => redirect(response, "/a b"));
  // The path is split at its slashes before each segment is decoded, so an encoded slash stays
  // inside the one parameter.
  expect((await ask("/people/a%2Fb/card?size=1")).body.toString()).toBe("a/b 1");
  expect((await ask("/hook/a/b", {}, "POST", "12345")).body.toString()).toBe("a/b 5");
  // Eleven bytes against a limit of ten: readBody throws, and the server turns that into 413.
  expect((await ask("/hook/a", {}, "POST", "12345678901")).status).toBe(413);
  const broken = await ask("/broken?authToken=secret");
  expect([broken.status, broken.body.toString().includes("secret")]).toEqual([500, false]);
  // The log names the path without its query, which may carry a token.
  expect(log.mock.lastCall?.[0]).toBe("GET /broken failed:");
  expect((await ask("/elsewhere")).headers.location).toBe("/a%20b");
  expect((await ask("/people", {}, "POST")).status).toBe(405);
});

test("the health address tells the longest pause", async () => {
  await new Promise((resolve) => setTimeout(resolve, 20));
  const until = Date.now() + 150;
  // Blocks the event loop on purpose. The server runs in this same process, so it is held up too.
  // PauseMeter takes its resolution of 25 ms off, which leaves about 125 of the 150, well above
  // 80.
  while (Date.now() < until);
  await vi.waitFor(async () => {
    const { status, longestPause } = JSON.parse((await ask("/health")).body.toString());
    expect(status).toBe("ok");
    expect(longestPause).toBeGreaterThan(80);
  });
});

test("a server that cannot write is not healthy, and says to people that this is not for ever", async () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  let canWrite = false;
  onHealthCheck(() => canWrite);
  route("GET", "/stored", () => {
    throw new Error("The database is away");
  });
  expect((await ask("/health")).status).toBe(503);
  const page = await ask("/stored", { accept: "text/html" });
  expect([page.status, page.body.toString()]).toEqual([503, FAILURE]);
  // Nothing takes the check away after this test, so it has to say yes again for those that
  // follow.
  canWrite = true;
  expect((await ask("/health")).status).toBe(200);
  // The same error as before: it is told as 503 with the failure page only while the health check
  // says no.
  expect((await ask("/stored", { accept: "text/html" })).status).toBe(500);
});

// An empty host is let through. Refused are a space, a bracket left open, a port above 65535 and a
// host with a path behind it.
test.each([
  ["spring.example.com:3000", 200],
  ["[::1]:3000", 200],
  ["", 200],
  ["a b", 400],
  ["[::1", 400],
  ["spring.example.com:99999", 400],
  ["elsewhere.example/spring", 400],
])("the host %j is answered with %i", async (host, status) => {
  expect((await ask("/", { host })).status).toBe(status);
});

test.each([
  ["https://app.example.com", "max-age=31536000"],
  ["http://localhost:3000", undefined],
])("a site at %s asks browsers for encryption: %j", async (appHost, asked) => {
  // Registered before the setting is changed, so that it is put back even when the test fails: the
  // settings object is shared by all tests here.
  onTestFinished(() => void Object.assign(settings.public, { appHost: undefined }));
  Object.assign(settings.public, { appHost });
  const other = await startWebServer({ port: 0, clientFolder });
  onTestFinished(() => other.stop());
  const { headers } = await fetch(`http://localhost:${other.port}/`);
  expect(headers.get("strict-transport-security") ?? undefined).toBe(asked);
});

test.each([
  ["development", "", true],
  ["development", "0.0.0.0", false],
  ["production", "", false],
])("in %s with HOST %j, only this machine gets in: %j", async (environment, host, isAlone) => {
  onTestFinished(() => void Object.assign(settings.public, { environment: undefined }));
  onTestFinished(() => void vi.unstubAllEnvs());
  Object.assign(settings.public, { environment });
  vi.stubEnv("HOST", host);
  const other = await startWebServer({ port: 0, clientFolder });
  onTestFinished(() => other.stop());
  const address = other.server.address();
  // The address is an object only for a server that listens on a port; for a pipe it would be a
  // string.
  expect(typeof address === "object" && address?.address === "127.0.0.1").toBe(isAlone);
});

// Either 50 connections with one request each, or one connection with 50. The latter stays below
// the 100 that RequestQueue lets wait, so it is slowed down, not ended.
test.each([
  ["goes away", 50, 1, true],
  ["sends all requests at once", 1, 50, false],
])(
  "whoever asks for many pages and %s keeps nobody waiting for them",
  async (_, connections, times, leaves) => {
    const made: string[] = [];
    let isOpen = true;
    onPage(async ({ request: { path } }) => {
      // The step cannot be taken away again; closing it keeps later pages from being delayed.
      if (!isOpen || !path.startsWith("/busy")) return;
      made.push(path);
      await new Promise((resolve) => setTimeout(resolve, 20));
    });
    onTestFinished(() => void (isOpen = false));
    const asked = `GET /busy HTTP/1.1\r\nHost: localhost\r\n\r\n`.repeat(times);
    const sockets = Array.from({ length: connections }, () => connect(web.port, "localhost"));
    for (const socket of sockets) socket.on("error", () => {}).write(asked);
    // Goes on only when a page is being made, so that the other request meets a server that is
    // already busy.
    await vi.waitFor(() => expect(made.length).toBeGreaterThan(0));
    if (leaves) for (const socket of sockets) socket.destroy();
    expect((await ask("/busy/other")).status).toBe(200);
    for (const socket of sockets) socket.destroy();
    // Pages are made one after the other, at 20 ms each. If all 50 came first, the other one would
    // stand at index 50 or so, after a whole second.
    expect(made.indexOf("/busy/other")).toBeLessThan(10);
  },
);

test("a page that waits for something in vain fails, and the others are made", async () => {
  // The promise never settles, so only the limit of 2000 ms in inTime ends the wait. "/next" is
  // asked for at the same moment and must still get its page.
  onPage(({ request: { path } }) => (path === "/stuck" ? new Promise(() => {}) : undefined));
  const said = vi.spyOn(console, "error").mockReturnValue();
  onTestFinished(() => said.mockRestore());
  const asked = ["/stuck", "/next"].map(async (path) => (await ask(path)).status);
  expect(await Promise.all(asked)).toEqual([500, 200]);
});

test("a hundred requests may wait on one connection; with more of them it ends", async () => {
  let letGo = (): void => {};
  const released = new Promise<void>((resolve) => (letGo = resolve));
  route("GET", "/held", async (_request, response) => {
    await released;
    response.end("answer");
  });
  const askAtOnce = async (count: number): Promise<number> => {
    const socket = connect(web.port, "localhost").setEncoding("utf8");
    let text = "";
    // The server may cut the connection while requests are still being written; without a listener
    // that error would be thrown.
    socket.on("error", () => {}).on("data", (part: string) => (text += part));
    socket.write("GET /held HTTP/1.1\r\nHost: localhost\r\n\r\n".repeat(count - 1));
    // The last request asks for the connection to be closed, which ends the wait below once all
    // have been answered.
    socket.write("GET /held HTTP/1.1\r\nHost: localhost\r\nConnection: close\r\n\r\n");
    await new Promise((resolve) => socket.once("close", resolve));
    // Text with n answers splits into n + 1 pieces.
    return text.split("answer").length - 1;
  };
  const most = askAtOnce(100);
  // Has to come before the release: while the first answer is held, none can have been sent when
  // the 101st request ends the connection. The other connection, with exactly 100, is not touched
  // by this.
  expect(await askAtOnce(5000)).toBe(0);
  letGo();
  expect(await most).toBe(100);
});

test("stopping waits for the running answer and closes idle connections", async () => {
  const other = await startWebServer({ port: 0, clientFolder });
  let finish = (): void => {};
  route("GET", "/slow", (_request, response) => {
    // Sends the head and a first part, so that fetch resolves while the answer is still running.
    response.write("begun ");
    finish = () => void response.end("done");
  });
  const reply = await fetch(`http://localhost:${other.port}/slow`);
  const idle = connect(other.port, "localhost");
  idle.on("error", () => {});
  // Not awaited yet, as stopping cannot finish before the answer does.
  const stopped = other.stop();
  await expect(fetch(`http://localhost:${other.port}/health`)).rejects.toThrow();
  finish();
  expect(await reply.text()).toBe("begun done");
  // Comes to an end only if the idle connection, which this test never closes itself, was closed
  // by the server.
  await stopped;
});

test("a client that never ends cannot keep the server from stopping", async () => {
  const other = await startWebServer({ port: 0, clientFolder });
  route("GET", "/endless", (_request, response) => void response.write("begun"));
  const reply = await fetch(`http://localhost:${other.port}/endless`);
  // Returns although the answer is never ended; the client then finds its body broken off.
  await other.stop(50);
  await expect(reply.text()).rejects.toThrow();
});

/*
 * Tests uploading and fetching files over real HTTP against a test server. Importing the uploads
 * module registers its routes, and one signed-in member does the sending throughout. Stored files
 * and the member's total for the day carry over from test to test, so the tests compare with a
 * count taken before, and put back what they change in the settings.
 */
import { request } from "node:http";
import "korvessa-api/api/files/uploads";
import { TestEvent } from "korvessa-api/utils/testing/event";
import { startSession } from "korvessa-platform/accounts/login-tokens";
import { StoreAwayError } from "korvessa-platform/collection/table";
import { settings } from "korvessa-platform/settings";
import { currentStore } from "korvessa-platform/store/current";
import { startTestWebServer } from "korvessa-platform/web/testing-server";
import { convertFilestackUrlToDownloadLink } from "korvessa-utilities/common/file";
import { storeImageOnFilestack } from "korvessa-utilities/lib/files/filestack";
import { ownFiles } from "korvessa-utilities/lib/files/own-files";
import { LARGEST_UPLOAD } from "korvessa-utilities/lib/files/upload-path";
import { times } from "korvessa-vendor/lodash";
import { afterAll, expect, onTestFinished, test, vi } from "vitest";

const event = await TestEvent.start();
const host = await startTestWebServer();
afterAll(() => event.stop());

const { token } = startSession(event.people.member.userId, null);
/**
 * The name travels in the query and the body is the bare file. Only the last test passes an
 * authorization of its own.
 */
const send = (name: string, type: string, body: string, authorization = `Bearer ${token}`) =>
  fetch(`${host}/uploads?name=${encodeURIComponent(name)}`, {
    method: "POST",
    headers: { Authorization: authorization, "Content-Type": type },
    body,
  });

test("what a member sends is kept, and played, saved or used as a picture from its address", async () => {
  // The name has umlauts, a space and quotes, to try the encoding on the way in and out.
  const upload = Object(await (await send("Größe 'A'.mp4", "video/mp4", "0123456789")).json());
  expect(upload).toMatchObject({ filename: "Größe 'A'.mp4", mimetype: "video/mp4", size: 10 });
  // Both ends of a range are included: bytes 2 to 4 of "0123456789" are "234".
  const part = await fetch(host + upload.url, { headers: { Range: "bytes=2-4" } });
  expect([part.status, await part.text()]).toEqual([206, "234"]);
  expect(part.headers.get("content-disposition")).toMatch(/^inline/);
  // The download link turns the same video, which is otherwise shown inline, into an attachment.
  const saved = await fetch(host + convertFilestackUrlToDownloadLink(upload));
  // In UTF-8 "ö" is C3 B6 and "ß" is C3 9F. encodeURIComponent leaves the apostrophe alone, so the
  // route itself makes it %27.
  expect(saved.headers.get("content-disposition")).toBe(
    "attachment; filename*=UTF-8''Gr%C3%B6%C3%9Fe%20%27A%27.mp4",
  );
  // An own upload is recognised by its path, also under another host, and is not stored again.
  for (const url of [upload.url, `https://former.example${upload.url}`])
    expect(await storeImageOnFilestack({ url })).toEqual(upload);
  expect(await storeImageOnFilestack({ url: "https://elsewhere.example/uploads/a" })).toBeNull();
});

test.each([
  ["page.html", "text/html"],
  ["drawing.svg", "image/svg+xml"],
])("%s runs nothing in the event's name", async (name, type) => {
  // Both types fall outside what the route shows inline, so they are sent as attachments and
  // sandboxed.
  const { url } = Object(await (await send(name, type, "<script>steal()</script>")).json());
  const { headers } = await fetch(host + url);
  expect(headers.get("content-disposition")).toMatch(/^attachment/);
  expect(headers.get("content-security-policy")).toContain("sandbox");
});

test("an empty file is refused, and nothing of it stays", async () => {
  // Earlier tests have left files behind, so only the difference counts.
  const before = ownFiles.find().count();
  const answer = await send("me.png", "image/png", "");
  // The route learns the size by storing the body, and then drops the empty upload again.
  expect([answer.status, await answer.text()]).toEqual([400, "me.png is empty.\n"]);
  expect(ownFiles.find().count()).toBe(before);
});

test("what a member is still sending counts for the limit of a day", async () => {
  // The announced length is what counts while a file is on its way, not the bytes that have
  // arrived.
  const headers = { Authorization: `Bearer ${token}`, "Content-Length": LARGEST_UPLOAD };
  const sending = times(6, () => request(`${host}/uploads?name=film.mp4`, { method: "POST", headers }));
  // One byte sends the headers and keeps the request open. Destroying it later emits an error,
  // which would end the test run without a listener.
  for (const film of sending) film.on("error", () => {}).write("a");
  const status = async () => (await send("a.txt", "text/plain", "a")).status;
  // The server takes up the six requests in its own time, so a small upload is tried until it is
  // refused.
  await vi.waitFor(async () => expect(await status()).toBe(429));
  for (const film of sending) film.destroy();
  // Once the broken requests have ended, their sizes are taken off again.
  await vi.waitFor(async () => expect(await status()).toBe(200));
});

test("nobody hears that a file is kept which the database has lost", async () => {
  vi.spyOn(console, "error").mockReturnValue(undefined);
  // Fails a single time, so that later writes are durable as usual.
  vi.spyOn(currentStore(), "durable").mockRejectedValueOnce(new StoreAwayError("it has ended"));
  expect((await send("a.txt", "text/plain", "a")).status).toBe(500);
});

test("nobody else can send files, nor anybody where a file service keeps them", async () => {
  expect((await send("a.txt", "text/plain", "a", "Bearer guessed")).status).toBe(401);
  // The encoded slash keeps fetch from resolving the dots, so the path reaches the route, which
  // finds no record of that name.
  expect((await fetch(`${host}/uploads/..%2Fstore.db`)).status).toBe(404);
  // The settings are shared by the whole process, so the key is taken out again even when the
  // expectation fails.
  Object.assign(settings.public, { filepickerKey: "KEY" });
  onTestFinished(() => void Object.assign(settings.public, { filepickerKey: undefined }));
  expect((await send("a.txt", "text/plain", "a")).status).toBe(403);
});

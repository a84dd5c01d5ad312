/*
 * Stores pictures through a small HTTP server that plays the file service on a free local port.
 * The server has to listen before its port can go into the settings, and these are set before the
 * tested code is imported. Request bodies land in one shared list, whose last entry is compared
 * with the picture that was sent. The last test stops before any request, for want of a secret.
 */
import { once } from "node:events";
import { createServer } from "node:http";
import { Readable } from "node:stream";
import { afterAll, expect, test, vi } from "vitest";

const PICTURE = Buffer.from([0xff, 0xd8, 0xff, 0xe0]);

/** Keeps what it gets, decoded where it is told so, and does not know what it is. */
const kept: Buffer[] = [];
const service = createServer((request, response) => {
  const { pathname, searchParams } = new URL(request.url ?? "", "http://service");
  const parts: Buffer[] = [];
  request.on("data", (part: Buffer) => parts.push(part));
  request.on("end", () => {
    const body = Buffer.concat(parts);
    const isEncoded = searchParams.get("base64decode") === "true";
    kept.push(isEncoded ? Buffer.from(body.toString(), "base64") : body);
    // The first mimetype in the query wins; without one the answer is a generic type, and the name
    // decides. So the plain stream becomes image/png through "a b.png".
    const type = searchParams.get("mimetype") ?? "application/octet-stream";
    const url = pathname === "/S3" && searchParams.get("key") === "KEY" && "https://files.example/h";
    response.end(JSON.stringify({ url, filename: "a%20b.png", type }));
  });
}).listen(0, "127.0.0.1");
await once(service, "listening");
afterAll(() => void service.close());
const fileStore = `http://127.0.0.1:${Object(service.address()).port}`;
globalThis.korvessaSettings = { public: { filepickerKey: "KEY", addresses: { fileStore } } };

const { requestFilestackApi, storeImageOnFilestack } = await import("korvessa-utilities/lib/files/filestack");

test.each([
  ["a Base64 text", { base64String: PICTURE.toString("base64") }, "image/jpeg"],
  ["a stream", { readStream: Readable.from([PICTURE.subarray(0, 2), PICTURE.subarray(2)]) }, "image/png"],
  [
    "a stream of a known type",
    { readStream: Readable.from([PICTURE]), mimetype: "image/webp" },
    "image/webp",
  ],
])("%s is kept as the picture that it is", async (_what, image, mimetype) => {
  expect(await storeImageOnFilestack(image)).toMatchObject({ filename: "a b.png", mimetype });
  expect(kept.at(-1)).toEqual(PICTURE);
});

test("a picture that cannot be kept is reported without its contents", async () => {
  const log = vi.spyOn(console, "error").mockReturnValue(undefined);
  const readStream = Readable.from(
    (async function* () {
      // One part arrives before the failure, so it breaks off while the body is still being read,
      // and no request goes out.
      yield PICTURE;
      throw new Error("gone");
    })(),
  );
  expect(await storeImageOnFilestack({ readStream })).toBeNull();
  expect(log).toHaveBeenCalledWith("Error trying to store on filestack a stream", expect.any(Error));
});

test("nothing is asked of the file service without a secret", async () => {
  const call = { method: "GET", path: "/workflow_status=job_id:j", scopes: [] };
  await expect(requestFilestackApi(call)).rejects.toThrow("filestackSecret is missing");
});

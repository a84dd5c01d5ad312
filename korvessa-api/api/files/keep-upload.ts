import { createWriteStream } from "node:fs";
import { mkdir, rm } from "node:fs/promises";
import { dirname, join } from "node:path";
import { pipeline } from "node:stream/promises";
import { randomSecret } from "korvessa-platform/random";
import { currentStore } from "korvessa-platform/store/current";
import { BodyTooLargeError } from "korvessa-platform/web/routes";
import { type OwnFile, ownFiles, toUpload } from "korvessa-utilities/lib/files/own-files";
import type { Upload } from "korvessa-utilities/lib/files/upload-path";

/** Where this server keeps a file, by its handle. */
export const pathOf = (handle: string): string => join(currentStore().folder, "uploads", handle);

type Given = Pick<OwnFile, "userId" | "filename" | "mimetype"> &
  Readonly<{ content: AsyncIterable<Uint8Array>; largest?: number }>;

/** Writes a file to the disk as it comes, and answers what a file record holds of it. */
export async function keepUpload({ content, largest = Infinity, ...described }: Given): Promise<Upload> {
  const _id = randomSecret();
  const path = pathOf(_id);
  await mkdir(dirname(path), { recursive: true, mode: 0o700 });
  let size = 0;
  async function* measured(parts: AsyncIterable<Uint8Array>): AsyncIterable<Uint8Array> {
    for await (const part of parts) {
      size += part.length;
      if (size > largest) throw new BodyTooLargeError(`An upload of more than ${largest} bytes`);
      yield part;
    }
  }
  try {
    await pipeline(content, measured, createWriteStream(path, { flags: "wx", mode: 0o600 }));
  } catch (error) {
    await rm(path, { force: true });
    throw error;
  }
  const file = { ...described, _id, size, createdAt: new Date() };
  ownFiles.insert(file);
  // Whoever hears of it names it in what they save next.
  await currentStore().durable();
  return toUpload(file);
}

/** Forgets a file that is of no use after all. One that another service keeps stays there. */
export async function dropUpload({ url }: Pick<Upload, "url">): Promise<void> {
  const handle = url.split("/").at(-1) ?? "";
  if (!ownFiles.findOne(handle)) return;
  // In this order nothing stays on the disk of which nobody knows.
  await rm(pathOf(handle), { force: true });
  ownFiles.remove(handle);
}

import { createWriteStream, existsSync } from "node:fs";
import { rename, rm } from "node:fs/promises";
import { Readable } from "node:stream";
import { pipeline } from "node:stream/promises";
import { CSV_MARK } from "korvessa-utilities/common/csv";

/** Writes a table into a new file. It says something of people, so only who has asked for it may read it. */
export async function writeNewTable(
  file: string,
  lines: Iterable<string> | AsyncIterable<string>,
): Promise<void> {
  if (existsSync(file)) throw new Error(`"${file}" is there already: name a new file`);
  // A list that was broken off must not look like a whole one.
  const unfinished = `${file}.unfinished`;
  await rm(unfinished, { force: true });
  try {
    const list = createWriteStream(unfinished, { flags: "wx", mode: 0o600 });
    list.write(CSV_MARK);
    await pipeline(Readable.from(lines), list);
    await rename(unfinished, file);
  } finally {
    await rm(unfinished, { force: true });
  }
}

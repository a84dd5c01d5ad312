import { createWriteStream, existsSync } from "node:fs";
import { rename, rm } from "node:fs/promises";
import { Readable } from "node:stream";
import { pipeline } from "node:stream/promises";
import { openStoredData } from "imports/manage/data";
import { findEvent } from "imports/manage/find-event";
import { exportPeople } from "korvessa-importer/server/exporter/export-people";
import { CSV_MARK } from "korvessa-utilities/common/csv";
import type { CommandType } from "korvessa-vendor/commander";

export function exportEventPeople(program: CommandType): void {
  program
    .command("export-people")
    .description("writes an event's people into a CSV file, which an import can read again")
    .argument("<event>", "its slug, domain or id")
    .argument("<file>", "the new file")
    .action(async (named: string, file: string) => {
      await openStoredData();
      const people = exportPeople(findEvent(named));
      if (existsSync(file)) throw new Error(`"${file}" is there already: name a new file`);
      // A list that was broken off must not look like a whole one.
      const unfinished = `${file}.unfinished`;
      await rm(unfinished, { force: true });
      try {
        // It holds addresses, so only who has asked for it may read it.
        const list = createWriteStream(unfinished, { flags: "wx", mode: 0o600 });
        list.write(CSV_MARK);
        await pipeline(Readable.from(people), list);
        await rename(unfinished, file);
      } finally {
        await rm(unfinished, { force: true });
      }
      console.log(`The people are in ${file}`);
      console.log(
        'For another event, import them with --map "Ribbons=": its page of speakers would list those of this one.',
      );
    });
}

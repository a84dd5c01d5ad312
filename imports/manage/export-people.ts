/*
 * Adds a command that writes the people of one event into a new CSV file and then tells how to
 * open it and how to import it elsewhere.
 */
import { openStoredData } from "imports/manage/data";
import { findEvent } from "imports/manage/find-event";
import { writeNewTable } from "imports/manage/new-table";
import { exportPeople } from "korvessa-importer/server/exporter/export-people";
import type { CommandType } from "korvessa-vendor/commander";

export function exportEventPeople(program: CommandType): void {
  program
    .command("export-people")
    .description("writes an event's people into a CSV file, which an import can read again")
    .argument("<event>", "its slug, domain or id")
    .argument("<file>", "the new file")
    .action(async (named: string, file: string) => {
      // The stored data has to be open before findEvent can look the event up; a name that matches
      // none throws there, before a file is written.
      await openStoredData();
      const people = exportPeople(findEvent(named));
      await writeNewTable(file, people);
      console.log(`The people are in ${file}`);
      console.log(
        'In Excel, open it by "Data", "From Text/CSV": a double click can put all into one column.',
      );
      console.log(
        'For another event, import them with --map "Ribbons=": its page of speakers would list those of this one.',
      );
    });
}

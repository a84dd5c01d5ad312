/*
 * Schedules word of a single document to an outside system, which a running server then delivers.
 * The systems and collections that the help lists are gathered once, when the module loads.
 */
import { openStoredData } from "imports/manage/data";
import { findEvent } from "imports/manage/find-event";
import { INTEGRATIONS } from "korvessa-importer/constants/integrations";
import { scheduleOnDemand } from "korvessa-importer/utilities/schedule-webhook";
import { keysOf } from "korvessa-utilities/constants/table";
import type { CommandType } from "korvessa-vendor/commander";

/**
 * An integration without onDemand adds no line, and one with two collections adds two. The list
 * serves the help text only; the arguments are passed on as typed.
 */
const OFFERED = keysOf(INTEGRATIONS).flatMap((name) => {
  const { key, onDemand = {} } = INTEGRATIONS[name] ?? {};
  return Object.keys(onDemand).map((collectionName) => `  ${key}: ${collectionName}`);
});

export function sync(program: CommandType): void {
  program
    .command("sync")
    .description("has an outside system told of a document now, whether it has changed or not")
    .argument("<event>", "its slug, domain or id")
    .argument("<system>", "the outside system")
    .argument("<collection>", "where the document is")
    .argument("<id>", "the document's id")
    .addHelpText("after", `\nSystems, with their collections:\n${OFFERED.join("\n")}`)
    .action(async (named: string, system: string, collectionName: string, id: string) => {
      await openStoredData();
      // Only schedules the message, so the command ends without knowing whether the outside system
      // took it.
      scheduleOnDemand({ communityId: findEvent(named)._id, system, collectionName, id });
      console.log("A running server tells it in a moment.");
    });
}

/*
 * Removes an event, or only tells what would go unless --for-good is given. The command itself
 * deletes just the community document; clearing up what belonged to it is left to the servers, as
 * the closing message says.
 */
import { openStoredData } from "imports/manage/data";
import { findEvent } from "imports/manage/find-event";
import { getCollection } from "korvessa-platform/collection/registry";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { hasFileService } from "korvessa-utilities/lib/files/own-files";
import type { CommandType } from "korvessa-vendor/commander";

const { COMMUNITIES, MEETINGS, PEOPLE_PROFILES } = COLLECTIONS_NAMES;

export function removeEvent(program: CommandType): void {
  program
    .command("remove-event")
    .description(
      "removes an event with all that belongs to it: its people, sessions, messages and pages. Who is in no other event of the account is deleted, with address and password",
    )
    .argument("<event>", "its slug, domain or id")
    .option("--for-good", "does it; without this the command only says what would go")
    .action(async (named: string, { forGood = false }: Readonly<{ forGood?: boolean }>) => {
      // The store has to be open before findEvent and the counts can read from it.
      await openStoredData();
      const { _id: communityId, name, slug } = findEvent(named);
      const count = (collection: string): number => getCollection(collection).find({ communityId }).count();
      // Put together before anything is removed, because both the preview and the final message
      // use it. Sessions and private meetings share one collection, hence one number for both.
      const all = `${name} (${slug}), with ${count(PEOPLE_PROFILES)} people and ${count(MEETINGS)} sessions and meetings`;
      // The option defaults to false, so the plain command returns here without having changed
      // anything.
      if (!forGood) {
        console.log(`This would remove ${all}. Only a backup brings it back: make one, then add --for-good.`);
        return;
      }
      getCollection(COMMUNITIES).remove(communityId);
      console.log(
        `Removed ${all}. The servers clear up what belonged to it, and delete whoever is in no other event.${hasFileService() ? " Pictures and files stay at the file service." : ""} Backups from before still hold all of it.`,
      );
    });
}

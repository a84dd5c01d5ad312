/*
 * Adds the command "list-events", which shows events of one account on a site they share, or hides
 * them again with --remove. It opens the store before looking anything up, and compares the
 * accounts before anything is written. The flag on the events and the site itself are then written
 * in one atomic step, and the answer is printed after it.
 */
import { openStoredData } from "imports/manage/data";
import { findEvent } from "imports/manage/find-event";
import type Community from "korvessa-collections/models/communities/community";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { pick } from "korvessa-vendor/lodash";
import type { CommandType } from "korvessa-vendor/commander";

const { ACCOUNTS, COMMUNITIES } = COLLECTIONS_NAMES;

/** What the site of the list has in common with the events. */
const SHARED = ["theme", "timeZone", "isUSDateFormat", "timeFormat"] as const;

/** The site on which the account of an event lists its events. */
function findOrCreateList(event: Community): Community {
  const communities = getCollection(COMMUNITIES);
  const { accountId } = event;
  const name = getCollection(ACCOUNTS).findOne(accountId)?.companyName;
  const present = communities.findOneContainerByAccountId(accountId);
  // A site that is already there is used as it stands: name and shared fields of the event go into
  // a new one only.
  const list =
    present ??
    communities.findOne(
      communities.createContainer({ accountId, name, ...pick(event, SHARED) }) ?? undefined,
    );
  if (!list) throw new Error(`The list of events of "${name}" could not be made`);
  return list;
}

export function listEvents(program: CommandType): void {
  program
    .command("list-events")
    .description("lists launched events of an account on a site of its own, from which members enter them")
    .argument("<event...>", "their slugs, domains or ids")
    .option("--remove", "takes them off the list")
    .action(async (named: readonly string[], { remove = false }: Readonly<{ remove?: boolean }>) => {
      await openStoredData();
      const events = named.map(findEvent);
      const [first, ...others] = events;
      const stranger = others.find(({ accountId }) => accountId !== first?.accountId);
      if (!first || stranger) throw new Error(`"${stranger?.name}" belongs to another account`);
      const communities = getCollection(COMMUNITIES);
      // `findOrCreateList` can throw after the flags have been set, which is why both happen
      // within the same `atomic`.
      const list = atomic(() => {
        for (const { _id } of events)
          communities.update(_id, { $set: { visibleOnContainer: !remove } }, { communityId: _id });
        return remove ? undefined : findOrCreateList(first);
      });
      console.log(list ? `${list.name} lists its events at ${list.appHost()}` : "They are no longer listed");
      // With --remove the loop gets an empty list, so no hint about launching is printed.
      for (const { hasLaunched, name, slug } of remove ? [] : events)
        if (!hasLaunched)
          console.log(`${name} is seen there once it is open: "update-event ${slug} --launch".`);
    });
}

/*
 * Adds a command that prints, as JSON, the settings an event's phone app is built with. Given a
 * file, it first checks the fields in it and stores them in the event's build metadata; without
 * one it goes straight to printing. The event is looked up once and serves both steps.
 */
import { openStoredData } from "imports/manage/data";
import { findEvent } from "imports/manage/find-event";
import { readJson } from "imports/manage/read-json";
import { toModifier } from "imports/manage/update-event";
import type Community from "korvessa-collections/models/communities/community";
import { getCollection } from "korvessa-platform/collection/registry";
import { ValidationError } from "korvessa-platform/errors";
import buildMetadataSchema from "korvessa-schema/models/native-apps/build-metadata/build-metadata";
import { hostNameOf } from "korvessa-utilities/lib/host-name";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { COMMUNITY_TYPES } from "korvessa-utilities/constants/community-types";
import { uniq } from "korvessa-vendor/lodash";
import type { CommandType } from "korvessa-vendor/commander";

/** The hosts whose links the app opens: a list's app also opens the events of its account. */
function hostsOf(event: Community): string {
  const isList = event["type"] === COMMUNITY_TYPES.ACCOUNT_CONTAINER.value;
  const { accountId } = event;
  // The query matches on the account alone, so it can return the list itself again.
  const others = isList ? getCollection(COLLECTIONS_NAMES.COMMUNITIES).find({ accountId }).fetch() : [];
  // Duplicates go after hosts are worked out, since several events may share one: hosts a, b, a
  // become "a,b". The event's own host stays first.
  return uniq([event, ...others].map((community) => hostNameOf(community.appHost()))).join(",");
}

/** The settings of the app's shell by which it finds the event, its links and its messages. */
function settingsOfShell(event: Community): Readonly<Record<string, string | undefined>> {
  const { accountId, communityId, siteId } = event.getScope();
  // A value that is undefined here is missing from the printed JSON, because JSON.stringify drops
  // such keys.
  return {
    korvessaaccountid: accountId,
    korvessacommunityid: communityId,
    korvessasiteid: siteId,
    universallink: hostsOf(event),
    onesignalappid: event.getPushNotificationSettings().appId,
  };
}

export function phoneApp(program: CommandType): void {
  program
    .command("phone-app")
    .description("says what an event's phone app is built with, and sets what the stores and messages need")
    .argument("<event>", "its slug, domain or id")
    .argument("[file]", 'a JSON file with the fields to set; null removes one, "-" reads the input')
    .addHelpText(
      "after",
      `
With { "pushNotifications": { "appId": "…", "apiKey": "…" } }, the app's account at the push service,
campaigns reach the phones of members. "appleItunesAppId" and "googlePlayAppId" let pages offer the app.`,
    )
    .action(async (named: string, file: string | undefined) => {
      // Read before the data is opened, so a file that cannot be read ends the command early.
      const given = file === undefined ? undefined : readJson(file);
      await openStoredData();
      const event = findEvent(named);
      const communityId = event._id;
      if (given) {
        const { $set, $unset } = toModifier(given);
        const errors = buildMetadataSchema.errors({ $set }, { modifier: true });
        if (errors.length > 0) throw new ValidationError(errors);
        // communityId stands after the spread, so a value for it in the file cannot tie the
        // metadata to another event. $unset is left out when no field is to be removed.
        const modifier = {
          $set: { ...$set, communityId },
          ...(Object.keys($unset).length > 0 && { $unset }),
        };
        // The first call for an event creates its metadata, later ones change it.
        getCollection(COLLECTIONS_NAMES.NATIVE_APPS_BUILD_METADATA).upsert({ communityId }, modifier);
      }
      console.log(JSON.stringify(settingsOfShell(event), null, 2));
    });
}

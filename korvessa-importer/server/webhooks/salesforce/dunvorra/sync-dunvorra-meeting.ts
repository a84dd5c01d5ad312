import { hasDoneNothing, mayHaveDoneNothing } from "korvessa-importer/server/adapters/common/patience";
import { findCommunity, type SyncParams } from "korvessa-importer/server/webhooks/records";
import { executeSync } from "korvessa-importer/server/webhooks/salesforce/salesforce-sync";
import { SyncWebhookError } from "korvessa-importer/server/webhooks/sync-webhook-error";
import { getCollection } from "korvessa-platform/collection/registry";
import moment from "korvessa-utilities/common/dates";
import { logImporter } from "korvessa-utilities/common/logs/importer";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { MEETINGS, RESOURCES_LOCATIONS } = COLLECTIONS_NAMES;

/**
 * Brings the session there in line with the meeting here, or makes one. The meeting then has its id. Who meets in
 * private the customer does not hear: a session there also comes back as one that everybody sees.
 */
export async function syncDUNVORRAMeeting({ communityId, document }: SyncParams): Promise<void> {
  const _id = document?._id ?? "";
  const community = findCommunity({ communityId });
  const locationId = textOf(document, "locationId");
  const location = locationId ? getCollection(RESOURCES_LOCATIONS).findOne(locationId) : undefined;
  const meetings = getCollection(MEETINGS);
  const selector = { _id, communityId };
  const stored = meetings.findOne(selector);
  // One that was removed since would be made there, and come back here with the next import.
  if (!stored || stored.removedAt) return;
  // An earlier change may have made the session since this one was noted.
  const id = stored.externalId ?? textOf(document, "externalId");
  // What a new meeting is given does not hold yet what is computed of it.
  const field = (name: string): unknown => memberOf(document, name) ?? memberOf(stored, name);
  const at = (name: string, format: string): string => {
    const date = field(name);
    return date instanceof Date
      ? moment(date)
          .tz(community.timeZone ?? "UTC")
          .format(format)
      : "";
  };
  if (field("isPrivate")) return;
  const object = {
    Name: field("name"),
    Session_Date_Time__c: at("startsAt", "YYYY-MM-DD"),
    Time__c: `${at("startsAt", "h:mm A")} - ${at("_endsAt", "h:mm A")}`,
    Room__c: location?.name,
    Total_Capacity__c: field("capacity"),
    Session_Notes__c: field("description"),
    ...(!id && { Event__c: community.salesforceIntegration?.webhookSyncEvent }),
  };
  const externalId = await executeSync({ object, community, apiName: "Session__c", id }).catch(
    (error: unknown) => {
      // A session that was made after all would be made twice.
      if (id ? mayHaveDoneNothing(error) : hasDoneNothing(error)) throw error;
      const message = `[WEBHOOK] Salesforce meeting create or update sync failed: _id: ${_id}, communityId: ${communityId}`;
      throw Object.assign(new SyncWebhookError(message, true), { cause: error });
    },
  );
  if (!externalId || id) return;
  meetings.update(selector, { $set: { externalId } }, { communityId, noWebhooks: true });
  logImporter(
    `[WEBHOOK] Salesforce meeting synced: _id: ${_id}, externalId: ${externalId}, communityId: ${communityId}`,
  );
}

export const syncDUNVORRAMeetingOnDemand = ({ communityId, document }: SyncParams): Promise<void> =>
  syncDUNVORRAMeeting({
    communityId,
    document: document ?? {},
    selector: { communityId, _id: memberOf(document, "_id") },
  });

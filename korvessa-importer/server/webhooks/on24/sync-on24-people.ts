/*
 * Registers a person for the ON24 event whose id is stored as the meeting's external id. Meeting,
 * person and profile are looked up from the same membership document, and their data go out as one
 * form. A meeting without an external id is logged and left, a person without an e-mail address is
 * an error, and a failed request is thrown or logged by its kind.
 */
import { addressOf } from "korvessa-importer/server/adapters/common/address";
import { connectionOf } from "korvessa-importer/server/adapters/common/data-fetcher";
import { fetchData } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { mayHaveDoneNothing } from "korvessa-importer/server/adapters/common/patience";
import {
  findCommunity,
  findMeeting,
  findPerson,
  findProfile,
  type SyncParams,
} from "korvessa-importer/server/webhooks/records";
import { reasonOf, webhookLog } from "korvessa-importer/server/webhooks/webhook-log";
import { textOf } from "korvessa-utilities/common/operation";

/** Registers a meeting's member for the webinar that it is there. */
export async function syncOn24People(params: SyncParams): Promise<void> {
  const { communityId, document } = params;
  const {
    clientId = "",
    accessTokenKey,
    accessTokenSecret,
  } = connectionOf(findCommunity(params), "on24Integration");
  const eventId = findMeeting(params)?.externalId;
  // Not an error for the job: a meeting without this id has no webinar to register for.
  if (!eventId) {
    webhookLog.error(
      `On24 create or update sync failed - Missing externalId for meeting: ${textOf(document, "meetingId")}`,
    );
    return;
  }
  const email = findPerson(params)?.primaryEmail();
  if (!email) throw new Error(`The user of the person ${textOf(document, "personId")} has no e-mail address`);
  const profile = findProfile(params);
  // Ids are encoded so that they stay single path segments: client "c?" and event "7/8" give c%3F
  // and 7%2F8.
  const path = `/v2/client/${encodeURIComponent(clientId)}/event/${encodeURIComponent(eventId)}/registrant`;
  try {
    await fetchData(
      {
        url: addressOf("on24", "https://api.on24.com") + path,
        headers: { "content-type": "application/x-www-form-urlencoded", accessTokenKey, accessTokenSecret },
        form: {
          email,
          firstname: profile?.firstName ?? "",
          lastname: profile?.lastName ?? "",
          jobtitle: profile?.title ?? "",
          company: profile?.companyName ?? "",
        },
        communityId,
      },
      "POST",
    );
    webhookLog.log(`On24 create or update sync successful - email: ${email}`);
  } catch (error) {
    // Statuses such as 429, 500 and 503 or a broken connection are thrown on, so the job does not
    // count as done. A 400 is only logged, as the same request would be refused again.
    if (mayHaveDoneNothing(error)) throw error;
    webhookLog.error(`On24 create or update sync failed - email: ${email}`, reasonOf(error));
  }
}

/*
 * Creates or updates a Marketo custom object that ties a lead to a meeting, with a flag taken from
 * the check-in time. Both outside ids must be known before a token is fetched. The body of the
 * answer is then checked for success, and a failure is either thrown for the caller or logged.
 */
import { connectionOf } from "korvessa-importer/server/adapters/common/data-fetcher";
import { fetchJson, recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { mayHaveDoneNothing } from "korvessa-importer/server/adapters/common/patience";
import { getAccessToken } from "korvessa-importer/server/adapters/marketo/bolvane/helpers";
import { findCommunity, outsideIdsOf, type SyncParams } from "korvessa-importer/server/webhooks/records";
import { reasonOf, webhookLog } from "korvessa-importer/server/webhooks/webhook-log";
import { memberOf } from "korvessa-utilities/common/operation";

const ABOUT = "Marketo Bolvane push data -";

/** Notes whether a lead has come to a meeting. */
export async function syncMarketoBolvaneMeetingAttendance(params: SyncParams): Promise<void> {
  const settings = connectionOf(findCommunity(params), "marketoBolvaneIntegration");
  const { meeting: eventID, person: leadID } = outsideIdsOf(params);
  // Without both ids there is no record to address, so this is logged and the job ends without an
  // error.
  if (!eventID || !leadID) {
    webhookLog.error(`${ABOUT} Missing external ID to meeting or profile`);
    return;
  }
  // Stands outside the try, so a failure to get the token always reaches the caller.
  const token = await getAccessToken(settings);
  try {
    const answer = await fetchJson(
      {
        url: `${settings.restEndpoint}/v1/customobjects/agenda_c.json`,
        headers: { "Content-Type": "application/json", Authorization: `Bearer ${token}` },
        body: JSON.stringify({
          action: "createOrUpdate",
          dedupeBy: "dedupeFields",
          input: [{ eventID, leadID, showNoShow: Boolean(memberOf(params.document, "checkedInAt")) }],
        }),
      },
      "POST",
    );
    // The system tells its errors with the status of a success.
    if (memberOf(answer, "success") !== true)
      throw new Error(
        recordsAt(answer, "errors")
          .map(({ message }) => message)
          .join(" ") || "The answer tells no success",
      );
    webhookLog.log(`${ABOUT} create or update the attendee successful`);
  } catch (error) {
    // The error thrown above for an unsuccessful answer passes through here as well, not only
    // those of the request.
    if (mayHaveDoneNothing(error)) throw error;
    webhookLog.error(`${ABOUT} Error to create or update the attendee`, reasonOf(error));
  }
}

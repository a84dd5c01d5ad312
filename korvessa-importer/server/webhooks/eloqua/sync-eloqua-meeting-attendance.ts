/*
 * Adds a record with a meeting's name and a person's e-mail address to a custom object in Eloqua.
 * The settings give the credentials, the credentials give the base address of the account, and the
 * record is posted below that address. Failures before the post reach the caller as they are,
 * while those of the post are sorted into ones to throw and ones to log.
 */
import { connectionOf } from "korvessa-importer/server/adapters/common/data-fetcher";
import { fetchData } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { mayHaveDoneNothing } from "korvessa-importer/server/adapters/common/patience";
import { fetchBaseURL, generateEloquaToken } from "korvessa-importer/server/adapters/eloqua/api-utilities";
import {
  findCommunity,
  findMeeting,
  findPerson,
  type SyncParams,
} from "korvessa-importer/server/webhooks/records";
import { reasonOf, webhookLog } from "korvessa-importer/server/webhooks/webhook-log";
import { get } from "korvessa-vendor/lodash";

/** The custom object that holds who was where, and its fields. */
const ATTENDANCE = 63;
const [MEETING, ADDRESS] = ["1041", "1078"];

/** Notes that somebody was at a meeting: coming and going say the same. */
export async function syncEloquaMeetingAttendance(params: SyncParams): Promise<void> {
  const settings = connectionOf(findCommunity(params), "eloquaIntegration");
  const email = findPerson(params)?.primaryEmail();
  const name = findMeeting(params)?.name;
  const credentials = generateEloquaToken(settings);
  // The base address has to be asked for first, since the post's URL is built on it.
  const base = String(get(await fetchBaseURL(credentials), "urls.base"));
  try {
    const answer = await fetchData(
      {
        url: `${base}/api/REST/1.0/data/customObject/${ATTENDANCE}`,
        headers: {
          Authorization: `Basic ${credentials}`,
          "Content-Type": "application/json",
          Accept: "application/json",
        },
        body: JSON.stringify({
          type: "CustomObjectData",
          fieldValues: [
            { id: MEETING, value: name },
            { id: ADDRESS, value: email },
          ],
        }),
      },
      "POST",
    );
    // Thrown inside the try, so an empty answer is sorted by the catch below like a failed
    // request.
    if (!answer) throw new Error("No response from request");
  } catch (error) {
    // What is thrown on makes the job fail; what is only logged lets it end as if done.
    if (mayHaveDoneNothing(error)) throw error;
    webhookLog.error(`Error on Eloqua Integration Hook: ${reasonOf(error)}`);
  }
}

import { dataFetcher, fetched, GAPS } from "korvessa-importer/server/adapters/common/data-fetcher";
import {
  eventSettings,
  fetchOfEvent,
  windowSince,
} from "korvessa-importer/server/adapters/socious/event-request";
import { fetchApi } from "korvessa-importer/server/adapters/socious/get-socious-api";
import { getEpochSeconds } from "korvessa-importer/server/adapters/socious/get-socious-signature";
import type { Fields } from "korvessa-platform/ejson";
import { schema } from "korvessa-platform/schema/schema";
import { keyBy } from "korvessa-vendor/lodash";

const peopleSettings = eventSettings.extend(schema({ userBaseUrl: String, userApiSecret: String }));

function toRecord(row: Readonly<Fields>, user: Readonly<Fields>, custom: Readonly<Fields>): Fields {
  return {
    "Event External ID": row["registrationid"] || null,
    "Membership ID": row["userid"] || null,
    Email: user["femail"] || null,
    "First Name": row["firstname"] || user["fname"] || null,
    "Last Name": row["lastname"] || user["lname"] || null,
    Title: row["title"] || user["title"] || null,
    Biography: row["bio"] || user["bio"] || user["hdr5"] || null,
    Company: row["organization"] || user["company"] || null,
    "First-time attendeeOrSpeaker": row["i0"] || null,
    "Live Question and Answer": row["i3"] || null,
    "Photo URL": row["imageurl"] || user["image_url"] || null,
    Website: user["url"] || null,
    State: user["state"] || null,
    Country: user["country"] || null,
    City: user["city"] || null,
    Zip: user["zip"] || null,
    Salutation: user["salutation"] || null,
    Role: row["role"],
    "Teaching interests": custom["icustom41"] || null,
    "Research interests": custom["icustom42"] || null,
    "Consulting interests": custom["icustom47"] || null,
  };
}

/** Attendees, then speakers, with what their accounts say of them. */
export const getSociousPeople = dataFetcher(peopleSettings, async ({ settings, afterDate }) => {
  const { userBaseUrl: baseUrl, userApiSecret: apiSecret } = settings;
  const attendees = await fetchOfEvent(settings, "attendees", afterDate);
  const speakers = await fetchOfEvent(settings, "speakers", afterDate);
  const rows = [...attendees, ...speakers];
  const fetchOfUsers = async (
    action: string,
    since: Date | string | undefined,
  ): Promise<Readonly<Record<string, Fields>>> => {
    const request = { baseUrl, apiSecret, action, id: "0", idName: "id", timestamp: getEpochSeconds() };
    const accounts = keyBy(await fetchApi(request, windowSince(since)), "uid");
    const isComplete = since === undefined || rows.every(({ userid }) => accounts[String(userid)]);
    // Who registers now may have had the same account for years. Without it they would come without an address.
    return isComplete ? accounts : fetchOfUsers(action, undefined);
  };
  const users = await fetchOfUsers("users", afterDate);
  const customs = await fetchOfUsers("usersCusts", afterDate);
  const people = rows.map((row) => {
    const id = String(row["userid"]);
    return toRecord(row, users[id] ?? {}, customs[id] ?? {});
  });
  return { ...fetched(people), ...GAPS };
});

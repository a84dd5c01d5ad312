import { fetchJson, recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { grantedToken } from "korvessa-importer/server/adapters/common/kept-token";
import { getBodyString } from "korvessa-importer/server/api/methods/data-feeds/helpers";
import type { Fields } from "korvessa-platform/ejson";
import { NimbleAMSIntegrationSchema } from "korvessa-schema/models/communities/integrations/nimble-ams";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";

export const nimbleSettings = NimbleAMSIntegrationSchema.extend(
  schema({
    baseUrl: String,
    clientId: String,
    clientSecret: String,
    username: String,
    password: String,
    authenticationKey: String,
    eventId: String,
  }),
);
type Settings = DocumentOf<typeof nimbleSettings>;

const TRIAL_SIZE = 10;

export async function getAccessToken({
  baseUrl,
  clientId,
  clientSecret,
  username,
  password,
}: Settings): Promise<string> {
  const body = getBodyString({
    grant_type: "password",
    client_id: clientId,
    client_secret: clientSecret,
    username,
    password,
  });
  const headers = { "Content-Type": "application/x-www-form-urlencoded" };
  return grantedToken(await fetchJson({ url: `${baseUrl}/services/oauth2/token`, headers, body }, "POST"));
}

/** The event's registrations that have changed since then; for a trial a few of all. */
export async function getPeople(
  { baseUrl, authenticationKey, eventId }: Settings,
  token: string,
  isTest: boolean,
  afterDate?: Date | string,
): Promise<Fields[]> {
  const since = new Date(isTest || !afterDate ? 0 : afterDate);
  const request = {
    Name: "KorvessaEventRegistrations",
    AuthenticationKey: authenticationKey,
    Parameters: { Event_Id: eventId, StartDate: since.toISOString() },
  };
  const answer = await fetchJson(
    {
      url: `${baseUrl}/services/apexrest/NUINT/NUIntegrationService`,
      headers: { "Content-Type": "application/json", Authorization: `Bearer ${token}` },
      body: JSON.stringify({ Request: request }),
    },
    "POST",
  );
  const registrations = recordsAt(answer, "Records");
  return isTest ? registrations.slice(0, TRIAL_SIZE) : registrations;
}

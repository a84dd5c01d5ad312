/*
 * Posts one profile as a user to an event in Jifflenow. The document is the profile itself and
 * supplies the names, title and company, while the e-mail address comes from the person it refers
 * to. An ended token is renewed before the post, and each failure goes to the caller.
 */
import { organizationHost } from "korvessa-importer/server/adapters/common/organization-host";
import { connectionOf } from "korvessa-importer/server/adapters/common/data-fetcher";
import { fetchData } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import {
  areJifflenowCredentialsValid,
  refreshJifflenowCredentials,
} from "korvessa-importer/server/webhooks/jifflenow/credentials";
import { findCommunity, findPerson, type SyncParams } from "korvessa-importer/server/webhooks/records";
import { textOf } from "korvessa-utilities/common/operation";

/** Makes a person known there, by the profile's id. */
export async function syncJifflenowUser({ communityId, document }: SyncParams): Promise<void> {
  const email = findPerson({ document })?.primaryEmail();
  const stored = connectionOf(findCommunity({ communityId }), "jifflenowIntegration");
  // Renewal returns only part of the settings, so it is laid over the stored ones: the new token
  // wins, and the system names and integration user remain.
  const settings = areJifflenowCredentialsValid(stored)
    ? stored
    : { ...stored, ...(await refreshJifflenowCredentials(communityId, stored)) };
  if (!email) throw new Error("User does not have an e-mail and this is required for jifflenow webhook");
  const { accessToken, companySystemName = "", eventSystemName = "", integrationUser } = settings;
  const user = {
    email,
    first_name: textOf(document, "firstName"),
    last_name: textOf(document, "lastName"),
    title: textOf(document, "title"),
    company: textOf(document, "companyName"),
    id: document?._id,
  };
  // The company becomes part of the host and must pass organizationHost, which throws on a name
  // like a.b/c. The event is a path segment and is merely encoded, so "e 1" becomes e%201.
  const answer = await fetchData(
    {
      url: `${organizationHost("jifflenow", companySystemName)}/api/adapter/${encodeURIComponent(eventSystemName)}/users`,
      headers: {
        "X-Integration-User-Id": integrationUser,
        "Content-Type": "application/json",
        Authorization: `Bearer ${accessToken}`,
      },
      body: JSON.stringify({ api_params: { users: [user] } }),
    },
    "POST",
  );
  if (!answer) throw new Error("No response from request");
}

/*
 * Lists the events of one organization in a single request. A valid token comes first, either the
 * one kept with the community or a new one, and is then sent as the bearer of the request.
 */
import { fetchJson, recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { eventFetcher } from "korvessa-importer/server/adapters/common/data-fetcher";
import { HEADERS, organizationAddress } from "korvessa-importer/server/adapters/memberclicks/api";
import { getMemberclicksValidToken } from "korvessa-importer/server/adapters/memberclicks/get-memberclicks-valid-token";
import { MemberclicksIntegrationSchema } from "korvessa-schema/models/communities/integrations/memberclicks";
import { schema } from "korvessa-platform/schema/schema";

const settingsSchema = MemberclicksIntegrationSchema.extend(
  schema({
    organizationId: String,
    clientId: String,
    clientSecret: String,
    username: String,
    password: String,
  }),
);

/** The organization's events, as they are given. */
export const getMemberclicksEvents = eventFetcher(settingsSchema, async ({ settings, community }) => {
  // The community is needed beside the settings, because the token is looked up and kept there.
  const token = await getMemberclicksValidToken({ community, ...settings });
  // The bearer token is added to a copy of the shared headers, which stay unchanged for other
  // requests.
  const answer = await fetchJson({
    url: `${organizationAddress(settings.organizationId)}/api/v1/event`,
    headers: { ...HEADERS, Authorization: `Bearer ${token}` },
    communityId: community._id,
  });
  return recordsAt(answer, "events");
});

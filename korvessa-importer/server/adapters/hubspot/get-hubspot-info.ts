import {
  authenticatedRequest,
  hubspotAddress,
  type HubspotConnection,
} from "korvessa-importer/server/adapters/hubspot/authenticated-request";

/** Which account the community is connected to. */
export const getHubspotInfo = (communityId: string, connection: HubspotConnection): Promise<unknown> =>
  authenticatedRequest(communityId, connection, { url: `${hubspotAddress()}/integrations/v1/me` });

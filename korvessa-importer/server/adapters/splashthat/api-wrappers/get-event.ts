import { authenticatedRequest } from "korvessa-importer/server/adapters/splashthat/api-wrappers/authenticated-request";
import type { Credentials } from "korvessa-importer/server/adapters/splashthat/api-wrappers/token-request";
import { splashApiHost } from "korvessa-importer/server/adapters/splashthat/constants";

export const getEvent = (communityId: string, credentials: Credentials, eventId: string): Promise<unknown> =>
  authenticatedRequest(communityId, credentials, {
    url: `${splashApiHost()}/events/${encodeURIComponent(eventId)}`,
  });

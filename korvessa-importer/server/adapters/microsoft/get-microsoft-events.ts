/*
 * Reads the event entity set of the connected organization and gives its rows as pairs of id and
 * name. The schema is empty because nothing has to be chosen beforehand: the community's
 * connection supplies the address as well as the token.
 */
import { recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { connectionOf, eventFetcher } from "korvessa-importer/server/adapters/common/data-fetcher";
import {
  authenticatedRequest,
  entitySet,
} from "korvessa-importer/server/adapters/microsoft/api-wrappers/api";
import { schema } from "korvessa-platform/schema/schema";
import { INTEGRATION_FIELDS } from "korvessa-utilities/constants/data-feeds";

export const getMicrosoftEvents = eventFetcher(schema({}), async ({ community }) => {
  const microsoftIntegration = connectionOf(community, INTEGRATION_FIELDS.MICROSOFT);
  const answer = await authenticatedRequest({
    communityId: community._id,
    microsoftIntegration,
    options: { url: entitySet(microsoftIntegration, "ams_events") },
  });
  return recordsAt(answer, "value").map(({ ams_eventid: id, ams_name: name }) => ({ id, name }));
});

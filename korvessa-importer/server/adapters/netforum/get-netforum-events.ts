import { recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { eventFetcher } from "korvessa-importer/server/adapters/common/data-fetcher";
import { callSoap } from "korvessa-importer/server/adapters/common/soap";
import { getAuthenticatedSoapClient } from "korvessa-importer/server/adapters/netforum/get-authenticated-soap-client";
import { schema } from "korvessa-platform/schema/schema";
import moment from "korvessa-utilities/common/dates";

/** The field lists and keys of the stored settings are for its registrants. */
const settingsSchema = schema({ baseURL: String, username: String, password: String });

/** The first hundred events, by title, that begin later than a month ago. */
export const getNetforumEvents = eventFetcher(settingsSchema, async ({ settings }) => {
  const client = await getAuthenticatedSoapClient(settings);
  const monthAgo = moment().subtract(1, "month").format("YYYY-MM-DD");
  const { result } = await callSoap(client, "GetQuery", {
    szObjectName: "Event @TOP 100",
    szColumnList: "evt_title",
    szWhereClause: `evt_start_date > '${monthAgo}'`,
    szOrderBy: "evt_title",
  });
  return recordsAt(result, "GetQueryResult.EventObjects.EventObject").map(
    ({ evt_key: eventKey, evt_title: eventTitle }) => ({ eventKey, eventTitle }),
  );
});

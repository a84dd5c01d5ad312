import { eventFetcher } from "korvessa-importer/server/adapters/common/data-fetcher";
import { callAuthenticatedMethod } from "korvessa-importer/server/adapters/netforum-pro/call-authenticated-method";
import {
  EVENT_KEY_FIELD,
  EVENT_PRODUCT_NAME_FIELD,
} from "korvessa-importer/server/adapters/netforum-pro/constants";
import { NetforumProIntegrationSchema } from "korvessa-schema/models/communities/integrations/netforum-pro";
import { schema } from "korvessa-platform/schema/schema";
import moment from "korvessa-utilities/common/dates";

const settingsSchema = NetforumProIntegrationSchema.extend(
  schema({ baseURL: String, username: String, password: String }),
);

/** Events that begin a month ago or later. */
export const getNetforumProEvents = eventFetcher(settingsSchema, async ({ settings }) => {
  const period = {
    EventStartDate: moment().subtract(1, "month").format("MM/DD/YYYY"),
    bActiveOnly: false,
    EventEndDate: null,
    szRecordDate: null,
  };
  const rows = await callAuthenticatedMethod("GetActiveEventListByDate", period, settings);
  return rows.map((row) => ({ eventKey: row[EVENT_KEY_FIELD], eventTitle: row[EVENT_PRODUCT_NAME_FIELD] }));
});

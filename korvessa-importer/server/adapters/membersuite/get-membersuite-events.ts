/*
 * Lists events as pairs of id and name, leaving the choice of open ones to the query. The id comes
 * from the ID column, which the rows are expected to carry although the SELECT does not name it.
 */
import { eventFetcher } from "korvessa-importer/server/adapters/common/data-fetcher";
import { executeQuery } from "korvessa-importer/server/adapters/membersuite/execute-query";
import { schema } from "korvessa-platform/schema/schema";

const settingsSchema = schema({ accessKeyId: String, secretAccessKey: String, associationId: String });

/** The events that are not closed. */
export const getMembersuiteEvents = eventFetcher(settingsSchema, async ({ settings }) => {
  const query = "SELECT name, isClosed\nFROM Event\nWHERE isClosed = false";
  const events = await executeQuery({ dataFeedSettings: settings, query });
  return events.map(({ ID: id, name }) => ({ id, name }));
});

import { type DataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import { events } from "korvessa-importer/server/adapters/salesforce/tenant";

export const getJolbrekEvents = events(() => "SELECT Id, Name FROM Campaign");

/** People only travel the other way. The feed shows that the connection works, by a single record without columns. */
export const getJolbrekPeople: DataFetcher = async (_importJob, community) => {
  await getJolbrekEvents({ community });
  return fetched([{}]);
};

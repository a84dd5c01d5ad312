import { dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import { getMarketoToken } from "korvessa-importer/server/adapters/marketo/get-marketo-token";
import { MarketoIntegrationSchema } from "korvessa-schema/models/communities/integrations/marketo";

/** Only shows that the connection works: this customer's people come another way. */
export const getMarketoFennarokPeople = dataFetcher(MarketoIntegrationSchema, async ({ settings }) => {
  await getMarketoToken(settings);
  return fetched([{}]);
});

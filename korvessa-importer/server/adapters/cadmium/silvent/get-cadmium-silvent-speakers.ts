/*
 * Fetches the presenters in a single request and passes them on unchanged; a trial reads a short
 * range and leaves afterDate aside.
 */
import { services } from "korvessa-importer/server/adapters/cadmium/api-wrappers/api-constants";
import { requestData } from "korvessa-importer/server/adapters/cadmium/silvent/helpers";
import { dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import { CadmiumSILVENTIntegrationSchema } from "korvessa-schema/models/communities/integrations/cadmium-silvent";

export const getCadmiumSilventSpeakers = dataFetcher(
  CadmiumSILVENTIntegrationSchema,
  async ({ settings: { apiKey }, afterDate, isTest }) =>
    fetched(await requestData(apiKey, services.ATTENDEES, isTest, afterDate)),
);

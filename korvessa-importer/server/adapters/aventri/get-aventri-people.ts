import { paginatedRequest } from "korvessa-importer/server/adapters/aventri/api-wrappers/api";
import { EPOCH, getAttendees } from "korvessa-importer/server/adapters/aventri/api-wrappers/get-attendees";
import { speakerIdOf } from "korvessa-importer/server/adapters/aventri/get-meetings";
import { dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import { pullObjectParam } from "korvessa-importer/server/api-utilities";
import { AventriIntegrationSchema } from "korvessa-schema/models/communities/integrations/aventri";

/** Those to whom sessions refer: attendees and speakers, each under the `externalId` that stands there. */
export const getAventriPeople = dataFetcher(
  AventriIntegrationSchema,
  async ({ settings, importJob, community, afterDate = EPOCH, isTest }) => {
    const { jsonArray: attendees } = await getAttendees(importJob, community, afterDate, { isTest });
    const { objects: speakers } = await paginatedRequest(settings, "Speakers", afterDate, isTest);
    return fetched([
      ...attendees,
      ...speakers.map((speaker) => ({
        ...pullObjectParam(speaker, "eng"),
        externalId: speakerIdOf(speaker),
      })),
    ]);
  },
);

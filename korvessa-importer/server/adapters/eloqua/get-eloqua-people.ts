/*
 * Turns Eloqua registrations into records whose columns bear field names instead of ids. The steps
 * run strictly in turn: the credentials give the base address, and only with that can the
 * definitions and the rows be read.
 */
import { recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import {
  fetchBaseURL,
  fetchCustomFields,
  generateEloquaToken,
  paginatedRequest,
} from "korvessa-importer/server/adapters/eloqua/api-utilities";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import { EloquaIntegrationSchema } from "korvessa-schema/models/communities/integrations/eloqua";
import { memberOf, textOf } from "korvessa-utilities/common/operation";

/** The registrations, by the names that the custom object's fields have. */
export const getEloquaPeople = dataFetcher(
  EloquaIntegrationSchema,
  async ({ settings, afterDate, isTest }) => {
    const credentials = generateEloquaToken(settings);
    const baseUrl = textOf(memberOf(await fetchBaseURL(credentials), "urls"), "base");
    // Also catches an identity that did arrive but holds no `urls.base`.
    if (!baseUrl) throw new ImporterError("Not Connected", "Eloqua does not know these credentials");
    const fields = await fetchCustomFields(baseUrl, credentials);
    // Rows know their fields by id alone: if field 2 is named City, `{ id: "2" }` becomes the
    // column City, with empty text for the absent value.
    const names = new Map(fields.map(({ id, name }) => [id, name]));
    const rows = await paginatedRequest(settings, isTest, afterDate, baseUrl, credentials);
    return fetched(
      rows.map((row) =>
        Object.fromEntries(
          recordsAt(row, "fieldValues").map(({ id, value }) => [names.get(id) ?? "", value ?? ""]),
        ),
      ),
    );
  },
);

import { recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import { fetchApplications, fetchDataRecursive } from "korvessa-importer/server/adapters/open-water/helpers";
import type { Fields } from "korvessa-platform/ejson";
import { OpenWaterIntegrationSchema } from "korvessa-schema/models/communities/integrations/open-water";
import { keyBy } from "korvessa-vendor/lodash";

function toRecord(application: Readonly<Fields>) {
  const values = keyBy(recordsAt(application, "roundSubmissions[0].submissionFieldValues"), "alias");
  const answerTo = (alias: string): unknown => values[alias]?.["value"] ?? null;
  const name = answerTo("presentingAuthorNameAdminOnly");
  const [FirstName, ...others] = typeof name === "string" ? name.trim().split(/\s+/) : [];
  return {
    FirstName,
    LastName: others.at(-1),
    Email: answerTo("presentingAuthorEmailAdminOnly"),
    Institution: answerTo("presentingAuthorInstitution"),
  };
}

/** Who presents in the sessions of a program: one person for each e-mail address, as last submitted, and all without one. */
export const getOpenWaterPeople = dataFetcher(
  OpenWaterIntegrationSchema,
  async ({ settings: { programId, ...credentials }, afterDate, isTest }) => {
    const sessions = await fetchDataRecursive({
      endpoint: "/Sessions",
      ...credentials,
      isTest,
      lastImportedAt: afterDate,
      qs: { programId },
    });
    const applications = await fetchApplications({ sessions, ...credentials });
    const people = new Map(applications.map(toRecord).map((person) => [person.Email || person, person]));
    return fetched([...people.values()], applications);
  },
);

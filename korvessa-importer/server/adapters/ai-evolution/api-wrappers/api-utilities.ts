/*
 * Asks an AI Evolution event site for records and brings its nested lists into plain ones.
 * Requests go out through getData; getParentSessions uses it to fetch the sessions, and
 * getPresentations then draws the presentations out of these without a further request. A trial
 * drops the date filter and keeps only the first few sessions.
 */
import { services } from "korvessa-importer/server/adapters/ai-evolution/api-wrappers/api-constants";
import { fetchJson, recordsAt } from "korvessa-importer/server/adapters/common/data-feed-adapter-util";
import { ImporterError } from "korvessa-importer/server/importers/common/ImporterError";
import type { Fields } from "korvessa-platform/ejson";
import { AiEvolutionIntegrationSchema } from "korvessa-schema/models/communities/integrations/aievolution";
import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import moment from "korvessa-utilities/common/dates";
import { memberOf } from "korvessa-utilities/common/operation";
import type { ValueOf } from "korvessa-utilities/constants/table";

export const aiEvolutionSettings = AiEvolutionIntegrationSchema.extend(
  schema({ eventWebsite: String, apiKey: String }),
);
export type AiEvolutionSettings = DocumentOf<typeof aiEvolutionSettings>;

type Parameters = Readonly<Record<string, string | undefined>>;

const TRIAL_SIZE = 5;

/** A trial looks at any records, however old. */
export const getModifiedOnAfterDate = (
  isTest: boolean,
  afterDate: Date | string | undefined,
): string | undefined =>
  isTest || !afterDate ? undefined : moment(afterDate).utc().format("YYYY-MM-DDTHH:mm:ss[Z]");

/** What a service of the event's site answers under the path. */
export async function getData(
  { eventWebsite, apiKey }: AiEvolutionSettings,
  service: ValueOf<typeof services>,
  resultPath: string,
  parameters: Parameters,
): Promise<Readonly<{ rawData: Fields[]; jsonArray: Fields[] }>> {
  const url = /^https?:\/\//i.test(eventWebsite) ? eventWebsite : `https://${eventWebsite}`;
  // The parameters are spread last, so one called method, apiKey or format would replace the value
  // set here.
  const answer = await fetchJson({ url, qs: { method: service, apiKey, format: "json", ...parameters } });
  // Without this check, an answer of another shape could pass for one that holds no records.
  if (memberOf(answer, "rst") === undefined)
    throw new ImporterError("Unreadable Answer", `${service} has answered without a result`);
  const items = recordsAt(answer, resultPath);
  // Both names hold the same array, so a change made in place through one shows in the other.
  return { rawData: items, jsonArray: items };
}

export async function getParentSessions(
  settings: AiEvolutionSettings,
  isTest: boolean,
  { modifiedOnAfter }: Readonly<{ modifiedOnAfter: string | undefined }>,
): Promise<Fields[]> {
  const { eventTypeID, activityID } = settings;
  const { jsonArray } = await getData(settings, services.EVENTS, "rst.events.event", {
    modifiedOnAfter,
    eventTypeID,
    activityID,
  });
  // The site is still asked for all sessions; a trial only cuts the answer afterwards, and fewer
  // than five stay as they are.
  return isTest ? jsonArray.slice(0, TRIAL_SIZE) : jsonArray;
}

/** A nested list, whose elements stand one level deeper than a list would. */
export const getTransformedData = (
  object: Fields,
  path: string,
): Readonly<{ transformedData: Fields[] }> => ({
  transformedData: recordsAt(object, path),
});

/** The same with the lists of categories and speakers as plain lists. */
export const withLists = (session: Fields): Fields & Record<"categories" | "speakers", Fields[]> => ({
  ...session,
  categories: getTransformedData(session, "categories.category").transformedData,
  speakers: getTransformedData(session, "speakers.speaker").transformedData,
});

/** The presentations of each session. */
export const getPresentations = (parentSessions: readonly Fields[]): ReturnType<typeof withLists>[][] =>
  parentSessions.map((session) =>
    getTransformedData(session, "presentations.presentation").transformedData.map(withLists),
  );

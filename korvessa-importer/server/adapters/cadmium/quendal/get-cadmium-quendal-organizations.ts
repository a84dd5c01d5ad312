/*
 * Makes an organization record of each presentation, with its presenters as staff and authors and
 * an uploaded file as its poster. Two lists are read, presentations and uploads, and joined by
 * PresentationID while the records are built.
 */
import { services } from "korvessa-importer/server/adapters/cadmium/api-wrappers/api-constants";
import { paginatedRequest } from "korvessa-importer/server/adapters/cadmium/common/cadmium-paginated-requests";
import {
  apiKeyOf,
  emailsOf,
  keySettings,
  presentersOf,
  textIn,
} from "korvessa-importer/server/adapters/cadmium/common/presentation";
import { dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import type { Fields } from "korvessa-platform/ejson";
import { groupBy, pick } from "korvessa-vendor/lodash";

const AS_SENT = [
  "SessionName",
  "PresentationTitle",
  "PresentationNumber",
  "PresentationType",
  "TrackName",
  "CourseName",
];

/** "Ada Lovelace - PhD - London UK" */
function toAuthor(presenter: Readonly<Fields>): string {
  // The short names are completed below, so "City" reads PresenterCity.
  const [first, last, suffix, city, state] = ["FirstName", "LastName", "Suffix", "City", "State"].map(
    (name) => textIn(presenter, `Presenter${name}`),
  );
  // A dash appears only where a value follows it, but empty parts are still joined: a presenter
  // with names alone ends in two spaces, and a city without a state ends in one.
  return [first, last, suffix && `- ${suffix}`, (city || state) && `- ${city} ${state}`].join(" ");
}

/** Posters, as organisations whose staff are the authors. */
export const getCadmiumQuendalPosters = dataFetcher(keySettings, async ({ settings, afterDate, isTest }) => {
  const apiKey = apiKeyOf(settings);
  const presentations = await paginatedRequest(apiKey, isTest, afterDate, services.PRESENTATIONS);
  // A poster that has changed may have had its file for long.
  const uploads = await paginatedRequest(apiKey, isTest, undefined, services.UPLOADS);
  // The keys are texts, which is why the lookup below converts the id. Of several uploads the
  // first is taken; without any, PosterFile is an empty text.
  const files = groupBy(uploads, "PresentationID");
  return fetched(
    presentations.map((presentation) => ({
      ...pick(presentation, AS_SENT),
      ExternalID: presentation["PresentationID"],
      Type: presentation["CustomPresField24"],
      Description: presentation["AbstractText"],
      "Staff Emails": emailsOf(presentersOf(presentation)),
      Authors: presentersOf(presentation).map(toAuthor).join("<br>"),
      PosterFile: files[String(presentation["PresentationID"])]?.[0]?.["UploadPath"] ?? "",
    })),
  );
});

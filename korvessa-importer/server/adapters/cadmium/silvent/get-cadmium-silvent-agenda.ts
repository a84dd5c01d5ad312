/*
 * Adds derived columns to the presentations of this feed while keeping most of the fields they
 * came with. requestData fetches the presentations in one answer, and toRecord works out times,
 * speakers, objectives and credits and sets defaults for the video meeting. The fields that
 * LEFT_OUT names are dropped from the copy.
 */
import {
  DATE_TIME_FORMAT,
  services,
} from "korvessa-importer/server/adapters/cadmium/api-wrappers/api-constants";
import { emailsOf, textIn } from "korvessa-importer/server/adapters/cadmium/common/presentation";
import { requestData } from "korvessa-importer/server/adapters/cadmium/silvent/helpers";
import { dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import { rewriteDate } from "korvessa-importer/server/adapters/common/rewrite-date";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { CadmiumSILVENTIntegrationSchema } from "korvessa-schema/models/communities/integrations/cadmium-silvent";
import {
  MEETINGS_ZEMLO_MODE_NAMES,
  MEETINGS_ZEMLO_WEBINAR_CAPACITIES,
} from "korvessa-utilities/constants/meetings";
import { omit } from "korvessa-vendor/lodash";

const LEFT_OUT = [
  "SessionStartTime",
  "SessionEndTime",
  "PresentationDate",
  "PresentationTimeStart",
  "PresentationTimeEnd",
  "Presenters",
  "PresentationDateTimeStart",
  "PresentationDateTimeEnd",
];

/**
 * Without texts the result is empty, not a paragraph with nothing in it. Each text is trimmed, so
 * " One " is shown as "One".
 */
const bulletsOf = (texts: readonly string[]): string =>
  texts.length > 0 ? `<p>${texts.map((text) => `<span>&#8226</span> ${text.trim()}<br>`).join("")}</p>` : "";

/** What the presentation itself says under the name of a column goes before what is made here. */
function toRecord(presentation: Readonly<Fields>): Fields {
  const { Presenters: presenters } = presentation;
  // Presenters can be null, and entries that are no records are passed over; either way the joined
  // ids and emails stay well formed.
  const speakers = Array.isArray(presenters) ? presenters.filter(isFields) : [];
  // Finds fields by a part of their name, so "PresentationCredits" also matches
  // PresentationCreditsCME. The texts come in the order in which the presentation lists its
  // fields, not by their numbers, and empty ones are dropped.
  const textsUnder = (part: string): string[] =>
    Object.keys(presentation)
      .filter((name) => name.includes(part))
      .map((name) => textIn(presentation, name))
      .filter(Boolean);
  const objectives = textsUnder("LearningObjective");
  // The copied fields must stay last in this object: a presentation that sends a capacity of 30
  // keeps it, and only one that sends none gets the default.
  return {
    startsAt: rewriteDate(presentation["PresentationDateTimeStart"], DATE_TIME_FORMAT),
    endsAt: rewriteDate(presentation["PresentationDateTimeEnd"], DATE_TIME_FORMAT),
    speakersIds: speakers.map((speaker) => speaker["PresenterID"]).join(","),
    speakersEmails: emailsOf(speakers),
    learningObjectivesString: objectives.join(","),
    learningObjectivesBullets: bulletsOf(objectives),
    credits: textsUnder("PresentationCredits").join(","),
    zemloMode: MEETINGS_ZEMLO_MODE_NAMES.WEBINAR,
    enabledForZEMLO: true,
    capacity: MEETINGS_ZEMLO_WEBINAR_CAPACITIES.FIVE_HUNDRED,
    ...omit(presentation, LEFT_OUT),
  };
}

export const getCadmiumSilventAgenda = dataFetcher(
  CadmiumSILVENTIntegrationSchema,
  async ({ settings: { apiKey }, afterDate, isTest }) => {
    const presentations = await requestData(apiKey, services.PRESENTATIONS, isTest, afterDate);
    return fetched(presentations.map(toRecord), presentations);
  },
);

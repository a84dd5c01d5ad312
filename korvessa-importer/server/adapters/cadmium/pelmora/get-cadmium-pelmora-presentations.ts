/*
 * Builds agenda records from a feed that sends sessions and the presentations inside them as one
 * flat list. It reads presentations and uploads in full, drops the hidden presentations, groups
 * the rest by the parent they name, and gives each to toRecord with its own children and files.
 * Having children or a parent decides the credit, the description and, through howItIsHeld, the
 * video columns, so the grouping must be complete before the first record is made.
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
import {
  howItIsHeld,
  isPosterSession,
} from "korvessa-importer/server/adapters/cadmium/pelmora/how-it-is-held";
import { dataFetcher, fetched } from "korvessa-importer/server/adapters/common/data-fetcher";
import type { Fields } from "korvessa-platform/ejson";
import { groupBy, pick, uniqBy } from "korvessa-vendor/lodash";

const HIDDEN = ["H", "HM", "HP"];
/**
 * Roles are compared exactly. A presenter whose role is neither here nor among the moderators
 * appears in neither email column.
 */
const SPEAKERS = [
  "Contestant",
  "Speaker",
  "Presenting Author",
  "Thieves Market Case Presenter",
  "Thieves Market Poster Presenter",
  "Patient Poster Presenter",
  "Abstract Poster Presenter",
  "Patient Presenter",
  "Community Speaker",
  "Panel",
];
const MODERATORS = ["Abstract Moderator", "Coordinator", "Moderator"];

/** Parents that list their children below their description. */
const WITH_LIST = [
  "Abstract Session",
  "Plenary Session",
  "Late-Breaking Abstract Session",
  "Patient Perspectives",
];
const ABOUT_LIST =
  "<br /><p>Please click on a title below to review its content.<strong> The presentation will take place on this page.</strong></p>";

const AS_SENT = [
  "PresentationDate",
  "PresentationDateTimeStart",
  "PresentationDateTimeEnd",
  "PresentationID",
  "SessionBuilderCode",
  "Duration",
  "Topic",
  "PresenterEmail",
  "CustomPresField58",
  "CustomPresField59",
];

/**
 * Counted after the commas are marked, so each comma takes two characters. With 98 letters before
 * a comma, the cut falls right behind the backslash, which toLabel then removes, leaving 98.
 */
const LONGEST_LABEL = 99;

/**
 * An empty text means that there is no parent. The result serves both as a filter and as the key
 * for grouping.
 */
const parentIdOf = (presentation: Readonly<Fields>): string => textIn(presentation, "CustomPresField28");

/** One label, though it has commas. None ends in half of a marked comma. */
const toLabel = (text: string): string =>
  text.replaceAll(",", "\\,").slice(0, LONGEST_LABEL).replace(/\\$/, "");

/**
 * The tags are matched literally, so a list item that already has attributes stays as it was sent.
 */
const toList = (html: string): string =>
  html
    .replace("<ul>", '<ul style="text-align: left;" class="unordered-list-node">')
    .replaceAll("<li>", '<li class="list-item-node normal-paragraph-node">');

const toDescription = (html: string): string => `<div style="text-align: left;">${html}</div>`;

function describe(course: string, isParent: boolean, text: string): string {
  // Such a parent gets the hint about its list even when it has no text of its own.
  if (isParent && WITH_LIST.includes(course)) return toDescription(`${text}<br/>${ABOUT_LIST}`);
  // An empty text stays empty here, without a wrapper around nothing.
  return text && toDescription(text);
}

function toRecord(
  presentation: Readonly<Fields>,
  children: readonly Readonly<Fields>[],
  uploads: readonly Readonly<Fields>[],
): Fields {
  const text = (field: string): string => textIn(presentation, field);
  const [course, isParent, isChild] = [
    text("CourseName"),
    children.length > 0,
    parentIdOf(presentation) !== "",
  ];
  // The presentation stands before its children because uniqBy keeps the first entry: someone who
  // moderates the session and speaks in a child counts with the role from the session.
  const presenters = uniqBy(
    [presentation, ...(course.startsWith("Poster Session") ? [] : children)].flatMap(presentersOf),
    "PresenterID",
  );
  const emailsFor = (roles: readonly string[]): string =>
    emailsOf(presenters.filter((presenter) => roles.includes(textIn(presenter, "PresentationRosterRole"))));
  // The credit is null for a child, even if it sends hours of its own, and for the code "P". Files
  // with the extension ".pptx" are kept out of ExternalFiles.
  return {
    ...pick(presentation, AS_SENT),
    Name: presentation["CustomPresField54"],
    ParentID: parentIdOf(presentation),
    SubTracks: text("CustomPresField26"),
    Disclosures: text("CustomPresField51"),
    SessionType: course,
    PosterParent: presentation["CustomPresField60"],
    CEUCredit: isChild || text("SessionBuilderCode") === "P" ? null : presentation["Presentationcehours"],
    Keywords: text("PresentationKeywords").replaceAll(";", ","),
    PrimaryTopic: toLabel(text("TrackName")),
    AbstractCategories: toLabel(text("CustomPresField16")),
    LearningObjectives: toList(text("CustomPresField53")),
    SpeakerEmail: emailsFor(SPEAKERS),
    ModeratorEmail: emailsFor(MODERATORS),
    ExternalFiles: uploads
      .filter((upload) => upload["UploadFileExtension"] !== ".pptx")
      .map((upload) => upload["UploadPath"]),
    Description: describe(course, isParent, text("CustomPresField52")),
    ...howItIsHeld({ course, isParent, isChild, capacity: presentation["CustomPresField50"] }),
    "Show Capacity To Attendees": false,
    "Poster session": isPosterSession(course),
  };
}

/**
 * Presentations, and the sessions around them with all who take part there. What a session is follows from its
 * presentations, changed or not, so each import reads everything.
 */
export const getCadmiumPelmoraPresentations = dataFetcher(keySettings, async ({ settings, isTest }) => {
  const apiKey = apiKeyOf(settings);
  const all = await paginatedRequest(apiKey, isTest, undefined, services.PRESENTATIONS);
  const uploads = await paginatedRequest(apiKey, isTest, undefined, services.UPLOADS);
  // This comes before the grouping, so a session whose children are all hidden does not count as a
  // parent, and their presenters do not reach it.
  const shown = all.filter((presentation) => !HIDDEN.includes(textIn(presentation, "SessionBuilderCode")));
  // The filter drops presentations without a parent, which would otherwise form a group under the
  // empty text. A child whose parent is not shown still becomes a record of its own.
  const children = groupBy(shown.filter(parentIdOf), parentIdOf);
  const uploadsById = groupBy(uploads, "PresentationID");
  return fetched(
    shown.map((presentation) => {
      // Read as text, so that a numeric id meets the text keys of both groupings.
      const id = textIn(presentation, "PresentationID");
      return toRecord(presentation, children[id] ?? [], uploadsById[id] ?? []);
    }),
  );
});

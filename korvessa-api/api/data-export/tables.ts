import { hasSoughtContact } from "korvessa-collections/collections/leads/helpers";
import type Meeting from "korvessa-collections/models/meetings/meeting";
import type Profile from "korvessa-collections/models/people/profile";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Document } from "korvessa-platform/documents/types";
import { stripHtml } from "korvessa-utilities/common/html-text";
import { memberOf, textOf } from "korvessa-utilities/common/operation";
import { ATTRIBUTE_TYPE_RICH_TEXT } from "korvessa-utilities/constants/attribute-types";
import { type CollectionName, COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { EXPORT_TYPES } from "korvessa-utilities/constants/export";
import { LEAD_TYPES } from "korvessa-utilities/constants/leads";

type Column = readonly [title: string, value: (document: Document) => unknown];

export type ExportedTable = Readonly<{
  /** As the user reads it. */
  name: string;
  collectionName: CollectionName;
  /** Whether the list is not about the one who exports it. */
  isOfAll?: boolean;
  columns: readonly Column[];
  /** Whether a document belongs to the part of the list that the user looks at. */
  isAsked?: (document: Document, terms: object) => boolean;
  /** Those that a community has added. */
  findMore?: (communityId: string | undefined) => readonly Column[];
}>;

const profileOf = ({ communityId, ...document }: Document, field = "personId"): Profile | undefined => {
  const personId = document[field];
  return personId
    ? getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne({ personId, communityId })
    : undefined;
};

const meetingOf = ({ meetingId }: Document): Meeting | undefined =>
  getCollection(COLLECTIONS_NAMES.MEETINGS).findOne({ _id: meetingId });

const messagesIn = (written: unknown): string =>
  (Array.isArray(written) ? written : []).flatMap((entry) => textOf(entry, "message") ?? []).join("\n");

const field = (title: string, name: string): Column => [title, (document) => document[name]];

const person = (title: string, name?: string): Column => [
  title,
  (document) => profileOf(document, name)?.getFullName(),
];

/** Who hides from others is known to those booths alone with which they have sought contact. */
function profileOfLead(lead: Document): Profile | undefined {
  const profile = profileOf(lead);
  return hasSoughtContact(lead) || profile?.membership?.isVisible !== false ? profile : undefined;
}

/** Who has only looked at a booth has not given it their address. */
const addressOfLead = (lead: Document): string | undefined =>
  hasSoughtContact(lead) ? profileOf(lead)?.primaryEmail() : undefined;

/** What a community has added to its people, as far as it wants that to be exported. */
const findPeoplesAttributes = (communityId: string | undefined): readonly Column[] =>
  getCollection(COLLECTIONS_NAMES.PROFILES_ATTRIBUTES)
    .find(
      {
        communityId,
        collectionName: COLLECTIONS_NAMES.PEOPLE_PROFILES,
        isVisibleAppExport: true,
        // Every list has these.
        name: { $nin: ["title", "companyName"] },
      },
      { sort: { position: 1 } },
    )
    .map(({ name = "", label = name, labelSetId, type }): Column => [
      label,
      (profile) => {
        // Members read the file; nothing reads its texts in again.
        if (type === ATTRIBUTE_TYPE_RICH_TEXT) return stripHtml(textOf(profile, name));
        const labels = labelSetId && profileOf(profile)?.labelsInLabelSetId(labelSetId);
        const value = labels ? labels.map((one) => one.name) : profile[name];
        return Array.isArray(value) ? value.join(", ") : value;
      },
    ]);

/** What can be exported, and what of it. */
export const EXPORTED_TABLES: Readonly<Record<string, ExportedTable>> = {
  [EXPORT_TYPES.LEADS.value]: {
    name: "leads",
    collectionName: COLLECTIONS_NAMES.LEADS,
    columns: [
      ["Name", (lead) => profileOfLead(lead)?.getFullName()],
      ["Title", (lead) => profileOfLead(lead)?.title],
      ["Company", (lead) => profileOfLead(lead)?.companyName],
      ["E-mail", addressOfLead],
      // As the pages of the booth call the two.
      ["Type", (lead) => (lead["type"] === LEAD_TYPES.PASSIVE.value ? "Visit" : "Lead")],
      person("Assigned to", "staffAssignedTo"),
      field("Scanned", "scannedCount"),
      field("Self-scanned", "selfScannedCount"),
      field("Requests", "requestsCount"),
      field("Talk Now", "talkNowCount"),
      field("Visits", "visitsCount"),
      field("Clicks", "clickCount"),
      field("Videos watched", "videoViewsCount"),
      field("Documents read", "documentViewsCount"),
      ["Notes", ({ notes }) => messagesIn(notes)],
      ["Messages", ({ messages }) => messagesIn(messages)],
      field("Since", "createdAt"),
    ],
  },
  [EXPORT_TYPES.NOTES.value]: {
    name: "notes",
    collectionName: COLLECTIONS_NAMES.NOTES,
    isAsked: (note, terms) => {
      const isPrivate = memberOf(terms, "isPrivate");
      return typeof isPrivate !== "boolean" || Boolean(meetingOf(note)?.isPrivate) === isPrivate;
    },
    columns: [
      ["Session", (note) => meetingOf(note)?.name],
      field("Notes", "notes"),
      field("Written", "updatedAt"),
    ],
  },
  [EXPORT_TYPES.PEOPLE.value]: {
    name: "people",
    collectionName: COLLECTIONS_NAMES.PEOPLE_PROFILES,
    isOfAll: true,
    columns: [person("Name"), field("Title", "title"), field("Company", "companyName")],
    findMore: findPeoplesAttributes,
  },
  [EXPORT_TYPES.TALK_NOW.value]: {
    name: "calls",
    collectionName: COLLECTIONS_NAMES.ORGANIZATIONS_TALK_NOW,
    columns: [
      person("Caller"),
      [
        "Answered by",
        (call) => (call["respondedAt"] ? profileOf(call, "responderId")?.getFullName() : undefined),
      ],
      field("Called", "createdAt"),
      field("Answered", "respondedAt"),
      field("Given up", "cancelledAt"),
      field("Ended", "endedAt"),
    ],
  },
};

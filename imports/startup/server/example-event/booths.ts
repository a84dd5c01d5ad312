/*
 * Fills the booths of an example event from a fixed table, so that its figures and lists of leads
 * have something to show. For each booth it looks up the organization by name, updates its
 * profile, inserts its files, and then writes one lead for each person with the matching system
 * events. Organizations must exist before, and the people map must hold the names used in the
 * table. All times count back from the moment of the call, so the data looks recent whenever it is
 * written.
 */
import { basename } from "node:path";
import { getCollection } from "korvessa-platform/collection/registry";
import {
  createInteractionObject,
  createNotesOrMessages,
  incLeadsTypeCount,
  updateOrganization,
} from "korvessa-collections/collections/leads/helpers";
import type { SystemEventType } from "korvessa-schema/models/system-events/system-event";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { FILE_TYPES } from "korvessa-utilities/constants/files";
import type { LeadInteractionType } from "korvessa-utilities/constants/leads";

const { FILES, LEADS, ORGANIZATIONS, ORGANIZATIONS_PROFILES, SYSTEM_EVENTS } = COLLECTIONS_NAMES;

const FOLDER = "/example-event";
const MINUTE = 60_000;

/** In minutes. Some have looked around before the event began. */
const DAY = 24 * 60;

/**
 * One step in the history of a lead. The lists run from the oldest contact to the latest, and
 * writeLead relies on that for the lead's creation time and its last assignment.
 */
type Contact = Readonly<{
  minutesAgo: number;
  type: LeadInteractionType;
  /** Who of the staff acted. */
  by?: string;
  note?: string;
  message?: string;
}>;

/**
 * Only the logo is required. The lists left out count as empty, so such a booth gets its picture
 * and lead retrieval but no files or leads.
 */
type Booth = Readonly<{
  logo: string;
  banner?: string;
  /** The names of videos and documents, with their files; those with a star stand on the booth's first page. */
  videos?: readonly (readonly [name: string, file: string, hasStar?: boolean])[];
  documents?: readonly (readonly [name: string, file: string, hasStar?: boolean])[];
  /**
   * Keyed by the person's name, spelt as in the people map.
   */
  leads?: Readonly<Record<string, readonly Contact[]>>;
}>;

/**
 * The keys must equal the names of the account's organizations, or writeBooths throws. Rainwell is
 * the one booth that uses every optional part.
 */
const BOOTHS: Readonly<Record<string, Booth>> = {
  Rainwell: {
    logo: "rainwell.svg",
    banner: "rainwell-banner.svg",
    videos: [["How a rain garden fills", "harbour.webm", true]],
    documents: [
      ["Storm water in old towns", "quay.pdf", true],
      ["Price list", "quay.pdf"],
    ],
    leads: {
      "Amara Diallo": [
        { minutesAgo: 3 * DAY, type: "VISIT" },
        { minutesAgo: 190, type: "VISIT" },
        {
          minutesAgo: 175,
          type: "REQUEST",
          message: "Our market square floods every autumn. Could you come and look at it?",
        },
        { minutesAgo: 60, type: "ASSIGN_LEAD_TO", by: "Tomás Herrera" },
        { minutesAgo: 58, type: "EDIT", by: "Tomás Herrera", note: "Visit in Port Selene on the 14th." },
      ],
      "Omar Haddad": [
        {
          minutesAgo: 120,
          type: "SCANNED",
          by: "Nora Benali",
          note: "Wants the drawings of the small tank.",
        },
      ],
      "Noor van Dijk": [
        { minutesAgo: 110, type: "SELF_SCANNED", message: "Please send me your brochure." },
        { minutesAgo: 45, type: "ASSIGN_LEAD_TO", by: "Nora Benali" },
      ],
      "Ingrid Solberg": [{ minutesAgo: 80, type: "SCANNED", by: "Tomás Herrera" }],
      "Daniel Kowalski": [{ minutesAgo: 35, type: "REQUEST" }],
      "Zoe Papadakis": [
        { minutesAgo: 2 * DAY + 40, type: "VISIT" },
        { minutesAgo: 2 * DAY, type: "VISIT" },
        { minutesAgo: DAY, type: "VISIT" },
        { minutesAgo: 30, type: "DOCUMENT_VIEW" },
      ],
      "Lucía Fernández": [
        { minutesAgo: 2 * DAY, type: "VISIT" },
        { minutesAgo: 95, type: "VISIT" },
        { minutesAgo: 94, type: "VIDEO_VIEW" },
        { minutesAgo: 20, type: "VISIT" },
      ],
      "Julia Schmidt": [
        { minutesAgo: DAY + 60, type: "VISIT" },
        { minutesAgo: DAY, type: "VISIT" },
        { minutesAgo: 15, type: "VISIT" },
      ],
    },
  },
  Curbside: { logo: "curbside.svg", leads: { "Ravi Menon": [{ minutesAgo: 70, type: "REQUEST" }] } },
  "Lumen & Leaf": { logo: "lumen-leaf.svg" },
  "Stack Timber": { logo: "stack-timber.svg" },
  "Northquay Utilities": { logo: "northquay.svg" },
  "Open Map Lab": { logo: "open-map-lab.svg" },
  "Ramp & Rail": { logo: "ramp-rail.svg" },
  "Quiet Streets": { logo: "quiet-streets.svg" },
  Sunward: { logo: "sunward.svg" },
  "Spoke & Sons": { logo: "spoke-sons.svg" },
  "Delta Institute": { logo: "delta-institute.svg" },
  "Harbour Market": { logo: "harbour-market.svg" },
};

/** What the booth's figures count of it. */
const COUNTED: Readonly<Partial<Record<LeadInteractionType, keyof typeof SystemEventType>>> = {
  VISIT: "PAGE_VIEW",
  REQUEST: "REQUEST_INFO",
  DOCUMENT_VIEW: "FILE_DOWNLOADED",
};

/**
 * A contact 190 minutes ago lies 11,400,000 milliseconds back. The clock is read on each call, so
 * two times of the same contact may differ slightly.
 */
const timeOf = ({ minutesAgo }: Contact): Date => new Date(Date.now() - minutesAgo * MINUTE);

type Event = Readonly<{ accountId: string; communityId: string }>;
/**
 * From a person's name to their id.
 */
type People = ReadonlyMap<string, string>;

/**
 * Writes a single lead with its whole history: counts by type, the interactions, and the notes and
 * messages taken from the same contacts.
 */
function writeLead(
  place: Readonly<{ communityId: string; organizationId: string }>,
  personId: string | undefined,
  contacts: readonly Contact[],
  people: People,
): void {
  let lead: object = {};
  // Each round passes on the counts so far, so that several visits by one person can add up
  // instead of starting afresh.
  for (const { type } of contacts) lead = { ...lead, ...incLeadsTypeCount(lead, type) };
  // Contacts without the field yield an empty list, which flatMap drops. Amara Diallo's five
  // contacts give one note and one message.
  const written = (field: "note" | "message") =>
    contacts.flatMap((contact) => {
      const { [field]: message, by = "" } = contact;
      const entry = message && createNotesOrMessages({ message, interactionPersonId: people.get(by) });
      // The contact's time comes after the spread, so it wins over any createdAt in the entry.
      return entry ? { ...entry, createdAt: timeOf(contact) } : [];
    });
  // With several assignments the latest one holds, as the list runs forward in time.
  const assignment = contacts.findLast(({ type }) => type === "ASSIGN_LEAD_TO");
  const _id = getCollection(LEADS).insert({
    ...place,
    ...lead,
    personId,
    staffAssignedTo: assignment?.by && people.get(assignment.by),
    interactions: contacts.map((contact) => ({
      ...createInteractionObject({
        type: contact.type,
        interactionPersonId: contact.by && people.get(contact.by),
      }),
      createdAt: timeOf(contact),
    })),
    notes: written("note"),
    messages: written("message"),
  });
  const [first] = contacts;
  // Dates the lead back to its oldest contact: Amara Diallo's begins three days ago. With no
  // contacts the lead stays as it was inserted.
  if (first) getCollection(LEADS).table.update({ _id }, { $set: { createdAt: timeOf(first) } });
}

/** Fits out the booths of the example event: pictures, videos and documents, and who has been there already. */
export function writeBooths({ accountId, communityId }: Event, people: People): void {
  const files = getCollection(FILES);
  const events = getCollection(SYSTEM_EVENTS);
  for (const [name, { logo, banner, videos = [], documents = [], leads = {} }] of Object.entries(BOOTHS)) {
    // The account is part of the search, so an organization of the same name in another account is
    // left alone.
    const organizationId = getCollection(ORGANIZATIONS).findOne({ accountId, name })?._id;
    // Stops at the first missing name; booths earlier in the table have been written by then.
    if (!organizationId) throw new Error(`The example event has no exhibitor called ${name}`);
    const place = { communityId, organizationId };
    getCollection(ORGANIZATIONS_PROFILES).update(place, {
      $set: {
        picture: { url: `${FOLDER}/${logo}` },
        enabledForLeadRetrieval: true,
        ...(banner && { headerBanner: { url: `${FOLDER}/${banner}`, filename: banner } }),
      },
    });
    // Videos must come before documents, because the position of the first document is worked out
    // below from the number of videos.
    const all = [
      ...videos.map((file) => ({ file, type: FILE_TYPES.VIDEO_UPLOADED, mimetype: "video/webm" })),
      ...documents.map((file) => ({ file, type: FILE_TYPES.FILE_UPLOADED, mimetype: "application/pdf" })),
    ];
    const filesIds = all.map(({ file: [title, path, isHighlighted], ...kind }) =>
      files.insert({
        ...kind,
        name: title,
        url: `${FOLDER}/${path}`,
        filename: basename(path),
        isHighlighted,
        communityId,
        _organizationId: organizationId,
      }),
    );
    // A booth without files keeps whatever filesIds it has.
    if (filesIds.length > 0) getCollection(ORGANIZATIONS).update(organizationId, { $set: { filesIds } });
    const [document] = documents;
    // The first document stands for every document view. Rainwell has one video, so filesIds[1] is
    // "Storm water in old towns". Without documents both fields are undefined.
    const file = { fileId: filesIds[videos.length], fileName: document?.[0] };
    for (const [person, contacts] of Object.entries(leads)) {
      const personId = people.get(person);
      writeLead(place, personId, contacts, people);
      for (const contact of contacts) {
        // Types that COUNTED does not list give undefined and write no event. Amara Diallo's five
        // contacts make three events: two page views and one request.
        const type = COUNTED[contact.type];
        const event = { ...place, type, eventDate: timeOf(contact), personEventId: personId };
        if (type) events.insert({ ...event, ...(type === "FILE_DOWNLOADED" && file) });
      }
    }
    // Comes last, when the booth's files, leads and events are all stored for it to read.
    updateOrganization(place);
  }
}

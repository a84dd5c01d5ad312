import type Meeting from "korvessa-collections/models/meetings/meeting";
import { companyIn, isAlone } from "korvessa-collections/collections/meetings/reminders";
import { isStrangers } from "korvessa-api/utils/access/kept-for-owner";
import { selectReadable } from "korvessa-api/utils/access/readable";
import { Viewer } from "korvessa-api/utils/access/viewer";
import { getCollection } from "korvessa-platform/collection/registry";
import { Line, othersTurn } from "korvessa-platform/turns";
import { respond, respondText } from "korvessa-platform/web/respond";
import { route } from "korvessa-platform/web/routes";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { type CalendarEntry, timesBetween, toCalendarFile } from "korvessa-utilities/common/calendar-file";
import moment from "korvessa-utilities/common/dates";
import { stripHtml } from "korvessa-utilities/common/html-text";
import { fromAddress, toAddress } from "korvessa-utilities/common/secrets";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { COMMUNITIES, MEETINGS, MEETINGS_MEMBERSHIPS } = COLLECTIONS_NAMES;

const PATH = "/calendar-files";
const AT_ONCE = 50;

const agendaSchema = schema({
  communityId: Id,
  /** Who reads it; nobody in particular reads what visitors do. */
  userId: { ...Id, optional: true },
  /** Only the meetings in which they take part. */
  isOwn: Boolean,
  /** Of their session, if it began with a mail. */
  mailedTo: { type: String, optional: true },
  madeAt: { type: Number, optional: true },
});

export type Agenda = DocumentOf<typeof agendaSchema>;

/** The path of a calendar file. Nobody can make up one with which they read somebody else's agenda. */
export const pathOfAgenda = (agenda: Agenda): string =>
  `${PATH}/${toAddress(JSON.stringify({ ...agenda, madeAt: Date.now() }))}`;

function meetingsOf({ communityId, userId, isOwn }: Agenda): Meeting[] {
  const viewer = new Viewer({ communityId }, userId ?? null);
  const { personId } = viewer;
  const own =
    isOwn && personId
      ? getCollection(MEETINGS_MEMBERSHIPS).getActiveOrPendingMeetingsIds(communityId, personId)
      : [];
  const selector = {
    communityId,
    canceledAt: null,
    startsAt: { $ne: null },
    ...(isOwn ? { _id: { $in: own } } : { isPrivate: { $ne: true } }),
  };
  const _id = { $in: selectReadable(viewer, MEETINGS, { selector }).values() };
  return getCollection(MEETINGS)
    .find({ _id }, { sort: { startsAt: 1 } })
    .fetch();
}

/** A meeting whose time of day is still open takes its whole day, as the event's clocks have it. */
function timesOf(meeting: Meeting, startsAt: Date): string[] {
  if (meeting.hasStartTime !== false) return timesBetween(startsAt, meeting.endsAt() ?? startsAt);
  const day = meeting.getCommunity()?.getDateTimeInTimeZone(startsAt) ?? moment.utc(startsAt);
  return [`DTSTART;VALUE=DATE:${day.format("YYYYMMDD")}`];
}

/** Whether others belong to a private meeting, and the reader or all of these have not accepted it. */
function isOpen(meeting: Meeting, personId: string): boolean {
  if (!meeting.isPrivate || meeting.getMemberships().every((each) => each.personId === personId))
    return false;
  const company = companyIn(meeting);
  return isAlone(company, personId) || !company.some((each) => each.personId === personId);
}

type Reader = Readonly<{ personId: string; waitListed: ReadonlySet<unknown> }>;

/** What the reader of their own agenda has to know before they count on a meeting. */
function doubtAbout(meeting: Meeting, { personId, waitListed }: Reader): string {
  if (waitListed.has(meeting._id)) return "Wait list: ";
  return isOpen(meeting, personId) ? "Not confirmed: " : "";
}

function toEntry(meeting: Meeting, reader: Reader | undefined): CalendarEntry[] {
  const { _id: id, name = "", startsAt, updatedAt } = meeting;
  if (!startsAt) return [];
  const times = timesOf(meeting, startsAt);
  const description =
    `${stripHtml(meeting.description)}\n\nJoin Event:\n${meeting.getDetailsPageUrl()}`.trim();
  const location = meeting.getLocation()?.name;
  const summary = `${reader ? doubtAbout(meeting, reader) : ""}${name}`;
  return [{ id, changedAt: updatedAt ?? startsAt, times, summary, description, location }];
}

/** Addresses of other things are encrypted with the same key: they name no agenda. */
function readAgenda(text = ""): DocumentOf<typeof agendaSchema> | undefined {
  if (!text.startsWith("{")) return undefined;
  const agenda: unknown = JSON.parse(text);
  return agendaSchema.accepts(agenda) ? agenda : undefined;
}

const files = new Line();

/** Who reads their own agenda, and the meetings in which they have no seat yet. */
function findReader({ communityId, userId, isOwn }: Agenda): Reader | undefined {
  const { personId } = new Viewer({ communityId }, userId ?? null);
  if (!isOwn || !personId) return undefined;
  const waiting = { communityId, personId, removedAt: null, waitListedAt: { $ne: null } };
  const memberships = getCollection(MEETINGS_MEMBERSHIPS).find(waiting);
  return { personId, waitListed: new Set(memberships.map(({ meetingId }) => meetingId)) };
}

/** A large agenda takes a while. */
async function write(agenda: Agenda): Promise<string> {
  const entries: CalendarEntry[] = [];
  const reader = findReader(agenda);
  for (const [index, meeting] of meetingsOf(agenda).entries()) {
    if (index % AT_ONCE === AT_ONCE - 1) await othersTurn();
    entries.push(...toEntry(meeting, reader));
  }
  const name = getCollection(COMMUNITIES).findOne(agenda.communityId)?.name ?? "";
  return toCalendarFile(entries, name);
}

route("GET", `${PATH}/:agenda`, async ({ params, headers, incoming }, response) => {
  const text = fromAddress(params["agenda"] ?? "");
  const agenda = readAgenda(text);
  if (!agenda || isStrangers(agenda)) {
    respondText(response, 404, "There is no such agenda");
    return;
  }
  await respond(headers, response, {
    type: "text/calendar; charset=utf-8",
    body: await files.make(incoming, () => write(agenda)),
    headers: { "Content-Disposition": 'attachment; filename="agenda.ics"' },
  });
});

import type Meeting from "korvessa-collections/models/meetings/meeting";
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

function toEntry(meeting: Meeting, isWaitListed: boolean): CalendarEntry[] {
  const { _id: id, name = "", startsAt, updatedAt } = meeting;
  if (!startsAt) return [];
  const times = timesOf(meeting, startsAt);
  const description = stripHtml(meeting.description);
  const location = meeting.getLocation()?.name;
  const summary = isWaitListed ? `Wait list: ${name}` : name;
  return [{ id, changedAt: updatedAt ?? startsAt, times, summary, description, location }];
}

/** Addresses of other things are encrypted with the same key: they name no agenda. */
function readAgenda(text = ""): DocumentOf<typeof agendaSchema> | undefined {
  if (!text.startsWith("{")) return undefined;
  const agenda: unknown = JSON.parse(text);
  return agendaSchema.accepts(agenda) ? agenda : undefined;
}

const files = new Line();

/** The meetings of the reader's own agenda in which they have no seat yet. */
function findWaitListed({ communityId, userId, isOwn }: Agenda): ReadonlySet<unknown> {
  const { personId } = new Viewer({ communityId }, userId ?? null);
  if (!isOwn || !personId) return new Set();
  const waiting = { communityId, personId, removedAt: null, waitListedAt: { $ne: null } };
  return new Set(
    getCollection(MEETINGS_MEMBERSHIPS)
      .find(waiting)
      .map(({ meetingId }) => meetingId),
  );
}

/** A large agenda takes a while. */
async function write(agenda: Agenda): Promise<string> {
  const entries: CalendarEntry[] = [];
  const waitListed = findWaitListed(agenda);
  for (const [index, meeting] of meetingsOf(agenda).entries()) {
    if (index % AT_ONCE === AT_ONCE - 1) await othersTurn();
    entries.push(...toEntry(meeting, waitListed.has(meeting._id)));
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

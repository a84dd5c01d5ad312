import type Meeting from "korvessa-collections/models/meetings/meeting";
import { selectReadable } from "korvessa-api/utils/access/readable";
import { Viewer } from "korvessa-api/utils/access/viewer";
import { getCollection } from "korvessa-platform/collection/registry";
import { respond, respondText } from "korvessa-platform/web/respond";
import { route } from "korvessa-platform/web/routes";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import moment from "korvessa-utilities/common/dates";
import { stripHtml } from "korvessa-utilities/common/html-text";
import { fromAddress, toAddress } from "korvessa-utilities/common/secrets";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

const { COMMUNITIES, MEETINGS, MEETINGS_MEMBERSHIPS } = COLLECTIONS_NAMES;

const PATH = "/calendar-files";
/** In bytes, without the space before what goes on. */
const LINE_LENGTH = 74;

const agendaSchema = schema({
  communityId: Id,
  /** Who reads it; nobody in particular reads what visitors do. */
  userId: { ...Id, optional: true },
  /** Only the meetings in which they take part. */
  isOwn: Boolean,
});

export type Agenda = DocumentOf<typeof agendaSchema>;

/** The path of a calendar file. Nobody can make up one with which they read somebody else's agenda. */
export const pathOfAgenda = (agenda: Agenda): string => `${PATH}/${toAddress(JSON.stringify(agenda))}`;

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

/** Calendar files know line breaks, but no other control characters. */
const escapeText = (text: string): string =>
  text
    .replace(/[\\;,]/g, (character) => `\\${character}`)
    .replace(/\r?\n|\r/g, "\\n")
    .replace(/\p{Cc}/gu, " ");

const time = (date: Date): string => date.toISOString().replace(/[-:]|\.\d+/g, "");

/** A meeting whose time of day is still open takes its whole day, as the event's clocks have it. */
function timesOf(meeting: Meeting, startsAt: Date): string[] {
  if (meeting.hasStartTime !== false)
    return [`DTSTART:${time(startsAt)}`, `DTEND:${time(meeting.endsAt() ?? startsAt)}`];
  const day = meeting.getCommunity()?.getDateTimeInTimeZone(startsAt) ?? moment.utc(startsAt);
  return [`DTSTART;VALUE=DATE:${day.format("YYYYMMDD")}`];
}

const isWithinCharacter = (byte = 0): boolean => byte >= 0x80 && byte < 0xc0;

/** Programs accept no long lines: what goes on in the next one is indented there. */
function folded(line: string): string {
  const bytes = Buffer.from(line);
  const parts: string[] = [];
  for (let from = 0, to = 0; from < bytes.length; from = to) {
    to = from + LINE_LENGTH;
    while (isWithinCharacter(bytes[to])) to -= 1;
    parts.push(bytes.toString("utf8", from, to));
  }
  return parts.join("\r\n ");
}

function toEvent(meeting: Meeting): string[] {
  const { _id, name = "", description, startsAt, updatedAt } = meeting;
  if (!startsAt) return [];
  const texts = {
    SUMMARY: name,
    DESCRIPTION: stripHtml(description),
    LOCATION: meeting.getLocation()?.name,
  };
  return [
    "BEGIN:VEVENT",
    `UID:${_id}`,
    `DTSTAMP:${time(updatedAt ?? startsAt)}`,
    ...timesOf(meeting, startsAt),
    ...Object.entries(texts).flatMap(([field, text]) => (text ? `${field}:${escapeText(text)}` : [])),
    "END:VEVENT",
  ];
}

/** Meetings in the form that all calendar programs read. */
const toCalendarFile = (name: string, meetings: readonly Meeting[]): string =>
  [
    "BEGIN:VCALENDAR",
    "VERSION:2.0",
    "PRODID:-//Korvessa//Agenda//EN",
    `X-WR-CALNAME:${escapeText(name)}`,
    ...meetings.flatMap(toEvent),
    "END:VCALENDAR",
    "",
  ]
    .map(folded)
    .join("\r\n");

/** Addresses of other things are encrypted with the same key: they name no agenda. */
function readAgenda(text = ""): DocumentOf<typeof agendaSchema> | undefined {
  if (!text.startsWith("{")) return undefined;
  const agenda: unknown = JSON.parse(text);
  return agendaSchema.accepts(agenda) ? agenda : undefined;
}

route("GET", `${PATH}/:agenda`, async ({ params, headers }, response) => {
  const text = fromAddress(params["agenda"] ?? "");
  const agenda = readAgenda(text);
  if (!agenda) {
    respondText(response, 404, "There is no such agenda");
    return;
  }
  const name = getCollection(COMMUNITIES).findOne(agenda.communityId)?.name ?? "";
  await respond(headers, response, {
    type: "text/calendar; charset=utf-8",
    body: toCalendarFile(name, meetingsOf(agenda)),
    headers: { "Content-Disposition": 'attachment; filename="agenda.ics"' },
  });
});

/** In bytes, without the space before what goes on. */
const LINE_LENGTH = 74;

type Texts = Readonly<{ summary: string; description?: string | undefined; location?: string | undefined }>;

/** What a calendar keeps of one meeting. By the id it knows the meeting again when it was moved. */
export type CalendarEntry = Texts & Readonly<{ id: string; changedAt: Date; times: readonly string[] }>;

/** Calendar files know line breaks, but no other control characters. */
const escapeText = (text: string): string =>
  text
    .replace(/[\\;,]/g, (character) => `\\${character}`)
    .replace(/\r?\n|\r/g, "\\n")
    .replace(/\p{Cc}/gu, " ");

const time = (date: Date): string => date.toISOString().replace(/[-:]|\.\d+/g, "");

/** From when to when something takes place, as calendar files say it. */
export const timesBetween = (start: Date, end: Date): string[] => [
  `DTSTART:${time(start)}`,
  `DTEND:${time(end)}`,
];

const isWithinCharacter = (byte = 0): boolean => byte >= 0x80 && byte < 0xc0;

/** Programs accept no long lines: what goes on in the next one is indented there. */
function folded(line: string): string {
  const bytes = new TextEncoder().encode(line);
  const parts: string[] = [];
  for (let from = 0, to = 0; from < bytes.length; from = to) {
    to = from + LINE_LENGTH;
    while (isWithinCharacter(bytes[to])) to -= 1;
    parts.push(new TextDecoder("utf-8", { ignoreBOM: true }).decode(bytes.subarray(from, to)));
  }
  return parts.join("\r\n ");
}

const toEvent = ({ id, changedAt, times, summary, description, location }: CalendarEntry): string[] => [
  "BEGIN:VEVENT",
  `UID:${id}`,
  `DTSTAMP:${time(changedAt)}`,
  ...times,
  ...Object.entries({ SUMMARY: summary, DESCRIPTION: description, LOCATION: location }).flatMap(
    ([field, text]) => (text ? `${field}:${escapeText(text)}` : []),
  ),
  "END:VEVENT",
];

/** Meetings in the form that all calendar programs read. */
export const toCalendarFile = (entries: readonly CalendarEntry[], name?: string): string =>
  [
    "BEGIN:VCALENDAR",
    "VERSION:2.0",
    "PRODID:-//Korvessa//Agenda//EN",
    ...(name === undefined ? [] : [`X-WR-CALNAME:${escapeText(name)}`]),
    ...entries.flatMap(toEvent),
    "END:VCALENDAR",
    "",
  ]
    .map(folded)
    .join("\r\n");

/*
 * Turns a meeting into a calendar event and offers it in a drop-down, as links to web calendars
 * and as a file for other calendars. Links and file share toCalendarEvent, so title, text and
 * place agree. The links are built whenever the menu is rendered, the file only on a click, and
 * the file entry is left out under Cordova.
 */
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { DropDown } from "korvessa-ui/components/shared/drop-down";
import { Icon } from "korvessa-ui/components/shared/icon";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { timesBetween, toCalendarFile } from "korvessa-utilities/common/calendar-file";
import { saveFile } from "korvessa-utilities/common/download";
import { stripHtml } from "korvessa-utilities/common/html-text";
import { firstOf } from "korvessa-utilities/common/string";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import { google, outlook, yahoo } from "korvessa-vendor/calendar-link";
import type { CalendarEvent } from "korvessa-vendor/calendar-link";
import type { MouseEvent } from "korvessa-vendor/react";
import { FormattedMessage } from "korvessa-vendor/react-intl";

type Meeting = Pick<
  RecordIn<"meetings">,
  | "_id"
  | "name"
  | "description"
  | "startsAt"
  | "endsAtInTimeZone"
  | "getDetailsPageUrl"
  | "isVirtual"
  | "locationName"
>;

/** Longer addresses some calendars refuse. */
const LONGEST = 1024;

/** What a personal calendar keeps of a meeting. */
export function toCalendarEvent(meeting: Meeting): CalendarEvent {
  const { name = "", description = "", startsAt, endsAtInTimeZone } = meeting;
  // Called on the meeting, like isVirtual and locationName below, and not destructured, so that a
  // method that relies on "this" keeps it.
  const url = meeting.getDetailsPageUrl();
  const text = stripHtml(`${description}\n\nJoin Event:\n${url}`);
  // A text of 1024 characters stays whole; a longer one is cut to make room for the ellipsis
  // within the limit. The place is the page's address for a virtual meeting, and also where the
  // name of the room is empty.
  return {
    title: name,
    start: startsAt,
    end: endsAtInTimeZone?.toDate(),
    description: text.length > LONGEST ? `${firstOf(text, LONGEST - 1)}…` : text,
    location: (meeting.isVirtual() ? url : meeting.locationName()) || url,
  };
}

/** Most members have their calendar at work. */
export const outlookAtWork = (event: CalendarEvent): string => outlook(event).replace("live", "office");

/**
 * Each id is both the React key and the id of the translated label, with name as the fallback
 * text. Each linkFor takes the same event and returns an address.
 */
const SERVICES = [
  { id: "google.calendar", name: "Google Calendar", linkFor: google },
  { id: "outlook.calendar", name: "Outlook Calendar", linkFor: outlookAtWork },
  { id: "yahoo.calendar", name: "Yahoo Calendar", linkFor: yahoo },
] as const;

/** The meeting for calendars that read files. */
export function toFile(meeting: Meeting): string {
  const { _id: id, startsAt, endsAtInTimeZone } = meeting;
  const { title: summary, description, location } = toCalendarEvent(meeting);
  // A meeting without an end gets its start as the end, so 09:00 runs to 09:00. Without a start
  // there are no times at all.
  const times = startsAt ? timesBetween(startsAt, endsAtInTimeZone?.toDate() ?? startsAt) : [];
  // The id does not depend on the time or the title, so a calendar can recognise a meeting that it
  // has already; changedAt is the moment at which the file is made.
  return toCalendarFile([{ id, changedAt: new Date(), times, summary, description, location }]);
}

function download(meeting: Meeting): void {
  // Letters and digits of any script, spaces and hyphens stay: "Q&A: Part 2/3" becomes "QA Part
  // 23". A missing name, or one made up of other signs, gives "event".
  const name = meeting.name?.replace(/[^\p{L}\p{N} -]/gu, "").trim() || "event";
  saveFile(new Blob([toFile(meeting)], { type: "text/calendar;charset=utf-8" }), `${name}.ics`);
}

/** Puts a meeting into the member's own calendar. */
export function MeetingAddToCalendar({ meeting }: Readonly<{ meeting: Meeting }>) {
  // The span below stops clicks from bubbling, so that using the menu does not also set off a
  // click handler on an element around it.
  const event = toCalendarEvent(meeting);
  return (
    <span onClick={(click) => click.stopPropagation()}>
      <DropDown
        As="div"
        label={
          <>
            <FormattedMessage id="add.to.calendar" defaultMessage="Add to Calendar" />{" "}
            <Icon name="far fa-chevron-down" />
          </>
        }
        parts={{
          around: { className: "add-to-calendar_around" },
          button: { className: "add-to-calendar" },
          list: { className: "add-to-calendar_list" },
        }}
      >
        {SERVICES.map(({ id, name, linkFor }) => (
          <li key={id}>
            <AppLink to={linkFor(event)} openInNewTab rel="noopener,noreferrer">
              <FormattedMessage id={id} defaultMessage={name} />
            </AppLink>
          </li>
        ))}
        {!isCordova() && (
          <li>
            <AppLink
              onClick={(click: MouseEvent) => {
                // The entry acts as a button, so the default action of the link is cancelled
                // before the file is saved.
                click.preventDefault();
                download(meeting);
              }}
            >
              <FormattedMessage id="other.calendars" defaultMessage="Other Calendars" />
            </AppLink>
          </li>
        )}
      </DropDown>
    </span>
  );
}

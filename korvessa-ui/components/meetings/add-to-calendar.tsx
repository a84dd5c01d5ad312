import { AppLink } from "korvessa-ui/components/shared/app-link";
import { DropDown } from "korvessa-ui/components/shared/drop-down";
import { Icon } from "korvessa-ui/components/shared/icon";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { stripHtml } from "korvessa-utilities/common/html-text";
import { firstOf } from "korvessa-utilities/common/string";
import { isCordova } from "korvessa-utilities/lib/cordova/cordova";
import { google, ics, outlook, yahoo } from "korvessa-vendor/calendar-link";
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
  const { _id, name = "", description = "", startsAt, endsAtInTimeZone } = meeting;
  const url = meeting.getDetailsPageUrl();
  const text = stripHtml(`${description}\n\nJoin Event:\n${url}`);
  return {
    // By it a calendar knows the meeting again when it was moved, and takes no other one for it.
    uid: _id,
    title: name,
    start: startsAt,
    end: endsAtInTimeZone?.toDate(),
    description: text.length > LONGEST ? `${firstOf(text, LONGEST - 1)}…` : text,
    location: (meeting.isVirtual() ? url : meeting.locationName()) || url,
  };
}

/** Most members have their calendar at work. */
export const outlookAtWork = (event: CalendarEvent): string => outlook(event).replace("live", "office");

const SERVICES = [
  { id: "google.calendar", name: "Google Calendar", linkFor: google },
  { id: "outlook.calendar", name: "Outlook Calendar", linkFor: outlookAtWork },
  { id: "yahoo.calendar", name: "Yahoo Calendar", linkFor: yahoo },
] as const;

function download(event: CalendarEvent): void {
  const link = document.createElement("a");
  link.href = ics(event);
  link.download = `${event.title.replace(/[^\p{L}\p{N} -]/gu, "").trim() || "event"}.ics`;
  link.click();
}

/** Puts a meeting into the member's own calendar. */
export function MeetingAddToCalendar({ meeting }: Readonly<{ meeting: Meeting }>) {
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
                click.preventDefault();
                download(event);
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

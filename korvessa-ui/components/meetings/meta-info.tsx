/*
 * Lays out the facts of a meeting as lines with an icon, each drawn only when its value is there.
 * Dates pass through one formatter, which gets the meeting's time-zone values, while seats, place
 * and calendar entry are left to their own components. The location arrives beside the meeting and
 * is not read from it.
 */
import { MeetingAddToCalendar } from "korvessa-ui/components/meetings/add-to-calendar";
import { SpotsLeft } from "korvessa-ui/components/meetings/spots-left";
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import { takesDays } from "korvessa-ui/components/shared/cards/meeting-time";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { PlaceName } from "korvessa-ui/containers/maps/place-name";
import type { RecordIn } from "korvessa-ui/containers/helpers/container";
import { useDateTimeFormatter } from "korvessa-ui/i18n/use-date-time-formatter";
import type { MomentInput } from "korvessa-utilities/common/dates";
import { LONG_WEEKDAY } from "korvessa-utilities/common/date-time/date-format";
import type { ReactNode } from "korvessa-vendor/react";
import { FormattedMessage } from "korvessa-vendor/react-intl";

type Props = Readonly<{
  /**
   * Without a meeting nothing is drawn, even if a location is given.
   */
  meeting?: RecordIn<"meetings"> | undefined;
  location?: Readonly<{ name?: string | undefined }> | undefined;
  styleName: StyleName;
}>;

const Line = ({ icon, children }: Readonly<{ icon: string; children: ReactNode }>) => (
  <div className="meta_line">
    <Icon name={icon} />
    <div>{children}</div>
  </div>
);

/** When and where a meeting takes place, the seats that are left, what it counts for, and its poll elsewhere. */
export function MeetingMetaInfo({ meeting, location, styleName }: Props) {
  // The hook stands before the early return, because React needs the same hooks in the same order
  // at each drawing.
  const formatDate = useDateTimeFormatter();
  if (!meeting) return null;
  const dayOf = (date: MomentInput): string => formatDate(date, { showDate: true, dateFormat: LONG_WEEKDAY });
  // The credit may be the number 0. It is turned into a boolean before its line is drawn, since
  // React would print a bare 0 on the page.
  const {
    startsAtInTimeZone: start,
    endsAtInTimeZone: end,
    ceuCredit,
    pollUrl,
    dayInTimeZone: day,
  } = meeting;
  // If the meeting takes several days, the start gets its own day and the last day is that of the
  // end: "9:00 on Monday - 17:00 on Tuesday". Otherwise the day is named once, after both times:
  // "9:00 - 10:00 on Monday". A cancelled meeting keeps its times and loses the calendar entry.
  return (
    <div {...styleName("meta")}>
      {day && <Line icon="far fa-clock">{dayOf(day)}</Line>}
      {start && (
        <Line icon="far fa-clock">
          {formatDate(start, { showTime: true, showTimeZone: false })}
          {takesDays(start, end) && ` on ${dayOf(start)}`}
          {" - "}
          {end && formatDate(end, { showTime: true })}
          {" on "}
          {dayOf(takesDays(start, end) ? end : start)}
          {!meeting.canceledAt && (
            <>
              <br />
              <MeetingAddToCalendar meeting={meeting} />
            </>
          )}
        </Line>
      )}
      {location && (
        <Line icon="far fa-map-marker-alt">
          <PlaceName location={location} />
        </Line>
      )}
      {meeting.shouldShowCapacityToAttendees() && (
        <Line icon="far fa-user">
          <SpotsLeft meeting={meeting} />
        </Line>
      )}
      {Boolean(ceuCredit) && (
        <Line icon="far fa-university">
          <FormattedMessage
            id="ceu.credit.amount"
            defaultMessage="CEU Credit: <credit></credit>"
            values={{ credit: () => <span key="credit">{ceuCredit}</span> }}
          />
        </Line>
      )}
      {pollUrl && (
        <Line icon="far fa-poll">
          <AppLink to={pollUrl} openInNewTab>
            Answer the poll
          </AppLink>
        </Line>
      )}
    </div>
  );
}

/*
 * Gives the stored days of a community's public and private meetings a second form in the
 * community's time zone, for display in the browser. The constructor lets the parent class take in
 * the document, looks up the community and then converts both lists with the same method, which
 * picks the target properties by prefix. On the server, or when the community isn't found, it
 * stops early and the properties in the time zone stay absent.
 */
import type { Document } from "korvessa-platform/documents/types";
import { isClient } from "korvessa-platform/environment";
import { mix } from "korvessa-collections/helpers/mix";
import type Community from "korvessa-collections/models/communities/community";
import communityOwned from "korvessa-collections/models/mixins/community-owned";
import { recordOf } from "korvessa-collections/models/record";
import calendarSchema, { type MeetingCalendar } from "korvessa-schema/models/meetings/calendar";
import type { Moment } from "korvessa-utilities/common/dates";

/** Between these hours of the day private meetings are offered. */
export const MIN_PRIVATE_MEETING_HOUR = 6;
export const MAX_PRIVATE_MEETING_HOUR = 22;

type Days = MeetingCalendar["publicMeetingsDays"];
type LocalDay = Readonly<{ startsAt?: Moment; endsAt?: Moment; count?: number | undefined }>;

/** The days of a community on which something takes place. In the browser they have its clocks' times too. */
export default class Calendar extends mix(recordOf(calendarSchema), communityOwned()) {
  /**
   * With declare these are types alone and create no property, so a value that was not computed is
   * absent from the record, not present as undefined.
   */
  declare publicMeetingsDaysInTimeZone?: LocalDay[];
  declare publicMeetingsStartsAtInTimeZone?: Moment;
  declare publicMeetingsEndsAtInTimeZone?: Moment;
  declare privateMeetingsDaysInTimeZone?: LocalDay[];
  declare privateMeetingsStartsAtInTimeZone?: Moment;
  declare privateMeetingsEndsAtInTimeZone?: Moment;

  constructor(document: Document) {
    super(document);
    // This has to follow super, since the community is looked up through the record's own data.
    const community = isClient ? this.getCommunity() : undefined;
    if (!community) return;
    const { publicMeetingsDays, privateMeetingsDays } = this;
    this.assignMeetingDaysInTimezone({ community, meetingDays: publicMeetingsDays, prefix: "public" });
    this.assignMeetingDaysInTimezone({ community, meetingDays: privateMeetingsDays, prefix: "private" });
  }

  getCommunity(): Community | undefined {
    return this.community();
  }

  assignMeetingDaysInTimezone({
    community,
    meetingDays = [],
    prefix,
  }: Readonly<{ community: Community; meetingDays?: Days; prefix: "public" | "private" }>): void {
    // A day without a start or an end keeps that key absent and is not converted.
    const days: LocalDay[] = meetingDays.map(({ startsAt, endsAt, count }) => ({
      count,
      ...(startsAt && { startsAt: community.getDateTimeInTimeZone(startsAt) }),
      ...(endsAt && { endsAt: community.getDateTimeInTimeZone(endsAt) }),
    }));
    this[`${prefix}MeetingsDaysInTimeZone`] = days;
    // The whole span runs from the first day's start to the last day's end, so the list has to be
    // in order already; nothing sorts it here. For an empty list the days become [] and neither
    // bound is set.
    const startsAt = days[0]?.startsAt;
    const endsAt = days.at(-1)?.endsAt;
    if (startsAt) this[`${prefix}MeetingsStartsAtInTimeZone`] = startsAt;
    if (endsAt) this[`${prefix}MeetingsEndsAtInTimeZone`] = endsAt;
  }
}

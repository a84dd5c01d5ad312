import type { Document } from "korvessa-platform/documents/types";
import { isClient } from "korvessa-platform/environment";
import { setting, settings } from "korvessa-platform/settings";
import type { Origin } from "korvessa-collections/collections/helpers/stored";
import { mix } from "korvessa-collections/helpers/mix";
import type Community from "korvessa-collections/models/communities/community";
import communityOwned from "korvessa-collections/models/mixins/community-owned";
import hasLabels from "korvessa-collections/models/mixins/has-labels";
import hasLocation from "korvessa-collections/models/mixins/has-location";
import hasRoles from "korvessa-collections/models/mixins/has-roles";
import searchable, { createsSearchEntries } from "korvessa-collections/models/mixins/searchable";
import { collectedRecordOf } from "korvessa-collections/models/record";
import meetingSchema from "korvessa-schema/models/meetings/meeting";
import moment, { type Duration, isHappeningNow, type Moment } from "korvessa-utilities/common/dates";
import { MEETINGS_ZEMLO_GRACE_PERIODS } from "korvessa-utilities/constants/meetings";

/** Of a meeting that does not say how long it takes. */
const USUAL_MINUTES = 60;

const { END_AFTER_MINUTES } = MEETINGS_ZEMLO_GRACE_PERIODS;

/** What has a day and no hour is not over before that day is. */
function lastMomentOf(meeting: ScheduledMeeting): Date | undefined {
  const { startsAt, hasStartTime, _endsAt } = meeting;
  const takesDay = startsAt && !_endsAt && hasStartTime === false;
  return takesDay ? moment(startsAt).add(1, "day").toDate() : meeting.endsAt();
}

/** When and where a meeting takes place. */
export class ScheduledMeeting extends mix(
  collectedRecordOf(meetingSchema),
  communityOwned(),
  hasLabels(),
  hasLocation(),
  hasRoles(),
  createsSearchEntries(),
  searchable(),
) {
  /** Start and end as the community's clocks show them: in the browser, when the meeting has a time. */
  declare startsAtInTimeZone?: Moment;
  declare endsAtInTimeZone?: Moment;
  /** The day of a meeting that has no hour: in the browser. */
  declare dayInTimeZone?: Moment;

  constructor(document: Document, origin?: Origin) {
    super(document, origin);
    if (isClient) this.#prepareForMembers();
  }

  #prepareForMembers(): void {
    const { startsAt, hasStartDate, hasStartTime, externalWebinar } = this;
    const isDated = startsAt && hasStartDate && moment(startsAt).isValid();
    const hidesLinks = externalWebinar && setting("secureZoomURLs", settings.public);
    const community = isDated || hidesLinks ? this.community() : undefined;
    if (!community) return;
    if (isDated && !hasStartTime) this.dayInTimeZone = community.getDayInTimeZone(startsAt);
    else if (isDated) {
      this.startsAtInTimeZone = community.getDateTimeInTimeZone(startsAt);
      this.endsAtInTimeZone = community.getDateTimeInTimeZone(this.endsAt() ?? startsAt);
    }
    if (hidesLinks) {
      const startUrl = `${community.appHost()}/zoom/admin/join?id=${this._id}`;
      this.externalWebinar = { ...externalWebinar, startUrl };
    }
  }

  getCommunity(): Community | undefined {
    return this.community();
  }

  endsAt(): Date | undefined {
    const { startsAt, duration, _endsAt } = this;
    if (_endsAt || !startsAt) return _endsAt;
    return moment(startsAt)
      .add(duration || USUAL_MINUTES, "minutes")
      .toDate();
  }

  /** Whether it is under way, given some minutes of grace. */
  isHappeningNow(minutesBefore = 0, minutesAfter = 0): boolean {
    return isHappeningNow(
      { startsAt: this.startsAt, endsAt: lastMomentOf(this) },
      minutesBefore,
      minutesAfter,
    );
  }

  isInProgress(): boolean {
    return this.isHappeningNow();
  }

  hasEnded(graceMinutes: number = END_AFTER_MINUTES): boolean {
    const endsAt = lastMomentOf(this);
    return endsAt !== undefined && moment(endsAt).add(graceMinutes, "minutes").isSameOrBefore();
  }

  /** Negative once the meeting has begun, or so many minutes before that. */
  getDurationUntilStart(minutesBefore = 0): Duration {
    const start = moment(this.startsAt).subtract(minutesBefore, "minutes");
    return moment.duration(start.diff(moment()));
  }

  /** On the net: live at the video service, or as recorded videos. */
  override isVirtual(): boolean {
    return Boolean(this.enabledForZEMLO || this.enabledForVirtualVideos);
  }

  /** Whether others have to keep out of the meeting's room. */
  shouldBlockResources(): boolean {
    return Boolean(this.startsAt && !this.canceledAt && !this.removedAt);
  }
}

import type { Document } from "korvessa-platform/documents/types";
import { isClient } from "korvessa-platform/environment";
import type { Origin } from "korvessa-collections/collections/helpers/stored";
import { mix } from "korvessa-collections/helpers/mix";
import type Community from "korvessa-collections/models/communities/community";
import TimeSlot from "korvessa-collections/models/meetings/time-slot";
import communityOwned from "korvessa-collections/models/mixins/community-owned";
import { collectedRecordOf } from "korvessa-collections/models/record";
import { timeSlotSet } from "korvessa-schema/models/meetings/time-slot-set";
import moment, { type Moment, type MomentInput } from "korvessa-utilities/common/dates";

/** Of a set that does not say how long its slots are. */
const USUAL_MINUTES = 15;

/** A stretch of time that is cut into slots for private meetings. */
export default class TimeSlotSet extends mix(collectedRecordOf(timeSlotSet), communityOwned()) {
  /** In the browser, as the community's clocks show them. */
  declare startsAtInTimeZone?: Moment;
  declare endsAtInTimeZone?: Moment;

  constructor(document: Document, origin?: Origin) {
    super(document, origin);
    const community = isClient ? this.community() : undefined;
    if (!community) return;
    if (this.startsAt) this.startsAtInTimeZone = community.getDateTimeInTimeZone(this.startsAt);
    if (this.endsAt) this.endsAtInTimeZone = community.getDateTimeInTimeZone(this.endsAt);
  }

  /** The slots that are still to come, of one day or of all. The last one may begin when the set ends. */
  timeSlots(community: Community, day?: MomentInput): TimeSlot[] {
    const { startsAt, endsAt, duration, breakDuration = 0 } = this;
    if (!startsAt || !endsAt) return [];
    const minutes = duration || USUAL_MINUTES;
    const now = community.getDateTimeInTimeZone();
    const local = day === undefined ? undefined : community.getDateTimeInTimeZone(moment(day).toDate());
    const bounds = {
      start: community.getDateTimeInTimeZone(startsAt),
      end: community.getDateTimeInTimeZone(endsAt),
    };
    const start = local ? moment.max(bounds.start, local.clone().startOf("day")) : bounds.start;
    const end = local ? moment.min(bounds.end, local.clone().endOf("day")) : bounds.end;

    const slots: TimeSlot[] = [];
    for (
      let next = start.clone();
      !next.isAfter(end);
      next = next.clone().add(minutes + breakDuration, "minutes")
    )
      if (next.isAfter(now)) slots.push(new TimeSlot(this, next, minutes));
    return slots;
  }
}

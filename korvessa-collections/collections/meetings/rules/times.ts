/*
 * Decides whether a meeting may take place at the time it has after a write. Private meetings are
 * only held against the clock and leave early; the others go on to the trade show and open call
 * checks. What the write doesn't mention is taken from the stored meeting, so a partial update is
 * judged as a whole.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { validateTalkNowOverlap } from "korvessa-collections/collections/meetings/rules/talk-now-overlap";
import { validateTradeShowRange } from "korvessa-collections/collections/meetings/rules/trade-show-range";
import {
  becomes,
  isMoved,
  isSameMoment,
  type MeetingChange,
  refuse,
  timesAfter,
} from "korvessa-collections/collections/meetings/rules/meeting-change";
import moment from "korvessa-utilities/common/dates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

/** Nobody books the past, trade shows stay where they are, and open calls follow one after the other. */
export function checkTimes(change: MeetingChange): void {
  const { written, fields, stored, communityId } = change;
  const {
    isTradeShow = stored?.isTradeShow,
    isTalkNow = stored?.isTalkNow,
    isPrivate = stored?.isPrivate,
  } = written;
  if (isPrivate) {
    const { startsAt } = written;
    // An accepted call begins at once, and storing its meeting takes a moment.
    if (isTalkNow && !stored) return;
    // Saving a past meeting with its stored start books nothing, so only a start that differs is
    // compared with now.
    if (startsAt && !isSameMoment(startsAt, stored?.startsAt) && moment(startsAt).isBefore())
      refuse("It's no possible to schedule a private meeting in the past.");
    return;
  }
  if (isTradeShow && isMoved(change))
    refuse("It's not possible to change the start time or the duration of a trade show.");
  if (written.canceledAt || written.removedAt || !stored || !communityId) return;

  // The stored times are the final ones here: a write that makes a trade show and moves it at once
  // was refused above.
  if (becomes(change, "isTradeShow"))
    validateTradeShowRange({
      community: getCollection(COLLECTIONS_NAMES.COMMUNITIES).findOne(communityId),
      tradeShowStartsAt: stored.startsAt,
      tradeShowEndsAt: stored._endsAt,
      getMessageError: (dates) =>
        `You can't create a trade show between the dates (${dates.formattedTradeShowStartsAt} and ${dates.formattedTradeShowEndsAt}).
            Trade shows must be created during the event period, from ${dates.formattedEventStartsAt} to ${dates.formattedEventEndsAt}.`,
    });

  // What was called off stands in nobody's way until it takes place after all.
  const isOnAgain = Boolean(stored.canceledAt) && fields.includes("canceledAt");
  // A write that sets canceledAt has returned by now, so naming the field means clearing it. Until
  // then a cancelled session can be moved freely, which is why clearing it triggers the overlap
  // check.
  if (stored.canceledAt && !isOnAgain) return;
  if (isTalkNow && (isOnAgain || isMoved(change) || becomes(change, "isTalkNow")))
    validateTalkNowOverlap({
      ...timesAfter(change),
      meetingId: stored._id,
      communityId,
      getMessageError: ({ meetingName }) => `Talk now session: ${meetingName} overlaps with this session`,
    });
}

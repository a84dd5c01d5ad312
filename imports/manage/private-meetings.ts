/*
 * Keeps the hours and places at which an event's members can meet in private, and turns their
 * wishes into meetings. The hours are stored as one time slot set for each day of the event, and
 * the set of the first day is read back as what holds for all. A change lays the named times over
 * the stored ones, checks them, then updates the places and replaces the sets within one atomic
 * call. Both commands open the stored data before they look for the event.
 */
import { openStoredData } from "imports/manage/data";
import { findEvent } from "imports/manage/find-event";
import createSystemCampaign from "korvessa-collections/collections/communication/create-system-campaign";
import { scheduleWishes } from "korvessa-collections/collections/meetings/schedule-wishes";
import { findAdministrators } from "korvessa-collections/collections/people/administrators";
import type Community from "korvessa-collections/models/communities/community";
import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import moment, { type Moment } from "korvessa-utilities/common/dates";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { SYSTEM_CAMPAIGNS } from "korvessa-utilities/constants/communication/system-campaigns";
import { hasVideoAccount } from "korvessa-utilities/lib/zoom/app-token";
import { type CommandType, InvalidArgumentError } from "korvessa-vendor/commander";
import { isEmpty } from "korvessa-vendor/lodash";

const { COMMUNITIES, MEETINGS, MEETINGS_TIME_SLOT_SETS, RESOURCES_LOCATIONS } = COLLECTIONS_NAMES;

const TIME = "HH:mm";
const MOST_MINUTES = 24 * 60;

/**
 * Parses strictly, so "9:00" passes and comes out as "09:00", while "9.00" or "nine" is refused
 * while the command line is still being parsed.
 */
function readTime(given: string): string {
  const time = moment.utc(given, ["H:mm", TIME], true);
  if (!time.isValid()) throw new InvalidArgumentError("Write it as in 09:00.");
  return time.format(TIME);
}

/**
 * Zero passes here because a break may be 0. That a meeting may not take 0 minutes is checked in
 * change.
 */
function readMinutes(given: string): number {
  const minutes = Number(given);
  if (!Number.isInteger(minutes) || minutes < 0 || minutes > MOST_MINUTES)
    throw new InvalidArgumentError("Give a number of minutes.");
  return minutes;
}

/**
 * Both clock times are "HH:mm" in the event's time zone. The time in until is when the last
 * meeting ends, not when it begins.
 */
type Times = Readonly<{ from: string; until: string; minutes: number; break: number }>;

type Options = Partial<Times> & Readonly<{ places?: readonly string[]; removePlaces?: readonly string[] }>;

/**
 * Fills in what neither the stored set nor the command gives, and is what the help texts quote.
 */
const USUAL: Times = { from: "09:00", until: "17:00", minutes: 30, break: 0 };

/** The days on which members can meet in private, by the event's clocks. */
function daysOf({ startsAt, endsAt, timeZone = "UTC", ...community }: Community): Moment[] {
  // The zone is set before the day is cut off, so that the day is the event's own: a start at
  // 22:30 UTC belongs to the next day where clocks are two hours ahead.
  const first = moment(community.privateMeetingsStartsAt ?? startsAt)
    .tz(timeZone)
    .startOf("day");
  // Taken to the end of its day below, so that a broken day counts in full: from 00:00 on the
  // first day to 23:59 on the third are 2 whole days, and 1 more makes 3.
  const last = moment(community.privateMeetingsEndsAt ?? endsAt).tz(timeZone);
  // Where clocks change at midnight, the first day may begin at one.
  const days = last.endOf("day").diff(first, "days") + 1;
  // The clone is needed because add changes the moment it is called on, and all days count from
  // the same first one.
  return Array.from({ length: days }, (_, number) => first.clone().add(number, "days"));
}

/** Those of no meeting: its own are for the calls to its booths. */
const freeTimes = (communityId: string) => ({ communityId, meetingId: null, isTalkNow: { $ne: true } });

/** The times of the first day, which a command gives to all of them. */
function findTimes({ _id: communityId, timeZone = "UTC" }: Community): Times | undefined {
  const sets = getCollection(MEETINGS_TIME_SLOT_SETS);
  // The earliest set stands for all days. Without one, or where it lacks a start or an end, the
  // answer is undefined and change begins from the usual times.
  const first = sets.findOne(freeTimes(communityId), { sort: { startsAt: 1 } });
  if (!first?.startsAt || !first.endsAt) return undefined;
  const { startsAt, endsAt, duration: minutes = USUAL.minutes, breakDuration = USUAL.break } = first;
  // The stored end is when the last meeting begins, so its length is added back: 16:30 and 30
  // minutes give 17:00. This undoes the subtraction in setTimes, and the two must change together.
  const until = moment(endsAt).add(minutes, "minutes");
  const [from, last] = [moment(startsAt), until].map((date) => date.tz(timeZone).format(TIME));
  return { from: from ?? USUAL.from, until: last ?? USUAL.until, minutes, break: breakDuration };
}

/** Puts these times in the place of the event's present ones. Meetings that are booked stay. */
function setTimes(event: Community, { from, until, minutes, break: breakDuration }: Times): void {
  const sets = getCollection(MEETINGS_TIME_SLOT_SETS);
  const communityId = event._id;
  // Has to come before the loop: the sets inserted there name no meeting either and would be
  // removed along with the old ones.
  sets.remove(freeTimes(communityId));
  for (const day of daysOf(event)) {
    // Reads date and time together in the event's zone instead of adding hours to midnight, so
    // 09:00 stays 09:00 on a day when the clocks change.
    const at = (time: string): Moment =>
      moment.tz(`${day.format("YYYY-MM-DD")} ${time}`, `YYYY-MM-DD ${TIME}`, event.timeZone ?? "UTC");
    // The last one may begin when the time ends.
    const endsAt = at(until).subtract(minutes, "minutes").toDate();
    const startsAt = at(from).toDate();
    // With the usual times each day gets a set from 09:00 to 16:30, with a duration of 30 and a
    // break of 0.
    sets.insert({ communityId, name: "Meetings", startsAt, endsAt, duration: minutes, breakDuration });
  }
}

/**
 * Lets members book these places, which may be there already. A new event has its private meetings by video: without
 * an account for that members say themselves where they meet.
 */
function addPlaces({ _id: communityId }: Community, names: readonly string[]): void {
  // Both flags are only ever switched to false here. Taking places away later does not switch them
  // back.
  const $set = {
    ...(names.length > 0 && { disallowPrivateMeetingReservableLocations: false }),
    ...(!hasVideoAccount() && { disallowPrivateMeetingCustomLocations: false }),
  };
  getCollection(COMMUNITIES).update(communityId, { $set });
  const locations = getCollection(RESOURCES_LOCATIONS);
  for (const name of names) {
    // A place that is found is made bookable instead of being inserted a second time, and keeps
    // its other fields.
    const present = locations.findByIdOrName({ locationIdOrName: name, communityId });
    if (present) locations.update({ _id: present._id, communityId }, { $set: { isReservable: true } });
    else locations.insert({ name, communityId, isReservable: true });
  }
}

/** Places that nobody can book any more. Where somebody meets, they stay. */
function removePlaces({ _id: communityId, name: event }: Community, names: readonly string[]): void {
  const locations = getCollection(RESOURCES_LOCATIONS);
  for (const name of names) {
    const place = locations.findByIdOrName({ locationIdOrName: name, communityId });
    // An unknown place and one that is not bookable get the same error. A name given twice
    // therefore fails at its second turn, when the first has already cleared the flag.
    if (!place?.isReservable) throw new Error(`${event ?? communityId} has no place "${name}" to book`);
    // The query narrows to private meetings at this place that are not removed. Which of them
    // really hold the place is decided by a method of the meeting, hence the fetch before the
    // test.
    const booked = { communityId, locationId: place._id, isPrivate: true, removedAt: null };
    if (
      getCollection(MEETINGS)
        .find(booked)
        .fetch()
        .some((meeting) => meeting.shouldBlockResources())
    )
      throw new Error(`"${name}" stays: private meetings are booked there`);
    // Only the flag goes. The location itself stays for whatever else refers to it.
    locations.update({ _id: place._id, communityId }, { $set: { isReservable: false } });
  }
}

/** Lets members meet in private at the usual times, on each day of the event. */
export function openPrivateMeetings(event: Community): void {
  // With no names, addPlaces only allows members' own meeting points, and that only where there is
  // no video account. The times replace any that the event had.
  atomic(() => {
    addPlaces(event, []);
    setTimes(event, USUAL);
  });
}

/** Changes what is named, and answers how it is now. The event may have other days than when its times were set. */
function change(event: Community, { places, removePlaces: former, ...named }: Options): string {
  const present = findTimes(event);
  // Later ones win: with 10:00 until 16:00 stored, a lone --until 18:00 gives 10:00 until 18:00.
  // Options that were not given are absent from named, so they overwrite nothing.
  const times = { ...USUAL, ...present, ...named };
  const { from, until, minutes } = times;
  // Both times are read on the same day in UTC, where no clock change distorts the length: 09:00
  // until 17:00 is 480 minutes. An end before the start comes out negative and is refused below,
  // so hours cannot run past midnight.
  const length = moment.utc(until, TIME).diff(moment.utc(from, TIME), "minutes");
  // Zero needs its own test, since no positive length is less than 0.
  if (minutes === 0 || length < minutes)
    throw new Error(`Between ${from} and ${until} there is no time for ${minutes} minutes.`);
  // True if places alone were named and times exist already; the sets are then left untouched.
  // With no option at all it is false, and the present times are written anew for the days the
  // event has now.
  const isAboutPlaces = Boolean(places ?? former) && isEmpty(named) && present !== undefined;
  // Adding comes before removing, so a name in both lists ends up as not bookable. An error from
  // removePlaces is thrown before any times are replaced.
  atomic(() => {
    addPlaces(event, places ?? []);
    removePlaces(event, former ?? []);
    if (!isAboutPlaces) setTimes(event, times);
  });
  // Read after the changes, so the answer lists the places as stored, not only those named in the
  // command.
  const free = { communityId: event._id, isReservable: true, removedAt: null };
  const names = getCollection(RESOURCES_LOCATIONS)
    .find(free, { sort: { name: 1 } })
    .map(({ name }) => name);
  return [
    ...(isAboutPlaces
      ? []
      : [`Members can meet from ${from} until ${until} on each day of ${event.name ?? event._id}.`]),
    ...(names.length > 0 ? [`Places to book: ${names.join(", ")}`] : []),
  ].join("\n");
}

export function meetingTimes(program: CommandType): void {
  program
    .command("meeting-times")
    .description("says when members can meet in private, each day of the event, and where")
    .argument("<event>", "its slug, domain or id")
    .option("--from <time>", `when the first meeting of a day can begin, at first ${USUAL.from}`, readTime)
    .option("--until <time>", `when the last one ends, at first ${USUAL.until}`, readTime)
    .option("--minutes <number>", `how long one takes, at first ${USUAL.minutes}`, readMinutes)
    .option("--break <number>", "minutes between two, at first none", readMinutes)
    .option("--places <name...>", "further tables or rooms that can be booked for it")
    .option("--remove-places <name...>", "takes places away that nobody has booked")
    .addHelpText("after", "\nWhat is not named stays as it is.")
    .action(async (named: string, options: Options) => {
      await openStoredData();
      console.log(change(findEvent(named), options));
    });
}

export function arrangeMeetings(program: CommandType): void {
  program
    .command("arrange-meetings")
    .description(
      "arranges private meetings for members with those whom they want to meet, as far as all have time",
    )
    .argument("<event>", "its slug, domain or id")
    .action(async (named: string) => {
      await openStoredData();
      const event = findEvent(named);
      const communityId = event._id;
      // If nothing could be arranged, no campaign is created and only the counts are printed.
      const { arranged, left } = await scheduleWishes(event);
      // They hear of it whoever has given the command.
      if (arranged > 0)
        createSystemCampaign({
          communityId,
          systemCampaignName: SYSTEM_CAMPAIGNS.SEND_AUTOSCHEDULER_COMPLETION_NOTIFICATION,
          audienceList: findAdministrators(communityId),
        });
      console.log(`Meetings arranged: ${arranged}. Wishes left: ${left}.`);
    });
}

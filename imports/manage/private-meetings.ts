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

const { COMMUNITIES, MEETINGS_TIME_SLOT_SETS, RESOURCES_LOCATIONS } = COLLECTIONS_NAMES;

const TIME = "HH:mm";
const MOST_MINUTES = 24 * 60;

function readTime(given: string): string {
  const time = moment.utc(given, ["H:mm", TIME], true);
  if (!time.isValid()) throw new InvalidArgumentError("Write it as in 09:00.");
  return time.format(TIME);
}

function readMinutes(given: string): number {
  const minutes = Number(given);
  if (!Number.isInteger(minutes) || minutes < 0 || minutes > MOST_MINUTES)
    throw new InvalidArgumentError("Give a number of minutes.");
  return minutes;
}

type Times = Readonly<{
  from: string;
  until: string;
  minutes: number;
  break: number;
  places?: readonly string[];
}>;

const USUAL: Times = { from: "09:00", until: "17:00", minutes: 30, break: 0 };

/** The days on which members can meet in private, by the event's clocks. */
function daysOf({ startsAt, endsAt, timeZone = "UTC", ...community }: Community): Moment[] {
  const first = moment(community.privateMeetingsStartsAt ?? startsAt)
    .tz(timeZone)
    .startOf("day");
  const last = moment(community.privateMeetingsEndsAt ?? endsAt).tz(timeZone);
  // Where clocks change at midnight, the first day may begin at one.
  const days = last.endOf("day").diff(first, "days") + 1;
  return Array.from({ length: days }, (_, number) => first.clone().add(number, "days"));
}

/** Puts these times in the place of the event's present ones. Meetings that are booked stay. */
function setTimes(event: Community, { from, until, minutes, break: breakDuration }: Times): void {
  const sets = getCollection(MEETINGS_TIME_SLOT_SETS);
  const communityId = event._id;
  sets.remove({ communityId, meetingId: null, isTalkNow: { $ne: true } });
  for (const day of daysOf(event)) {
    const at = (time: string): Moment =>
      moment.tz(`${day.format("YYYY-MM-DD")} ${time}`, `YYYY-MM-DD ${TIME}`, event.timeZone ?? "UTC");
    // The last one may begin when the time ends.
    const endsAt = at(until).subtract(minutes, "minutes").toDate();
    const startsAt = at(from).toDate();
    sets.insert({ communityId, name: "Meetings", startsAt, endsAt, duration: minutes, breakDuration });
  }
}

/**
 * Lets members book these places, which may be there already. A new event has its private meetings by video: without
 * an account for that members say themselves where they meet.
 */
function addPlaces({ _id: communityId }: Community, names: readonly string[]): void {
  const $set = {
    ...(names.length > 0 && { disallowPrivateMeetingReservableLocations: false }),
    ...(!hasVideoAccount() && { disallowPrivateMeetingCustomLocations: false }),
  };
  getCollection(COMMUNITIES).update(communityId, { $set });
  const locations = getCollection(RESOURCES_LOCATIONS);
  for (const name of names) {
    const present = locations.findByIdOrName({ locationIdOrName: name, communityId });
    if (present) locations.update({ _id: present._id, communityId }, { $set: { isReservable: true } });
    else locations.insert({ name, communityId, isReservable: true });
  }
}

/** Lets members meet in private at these times, on each day of the event. */
export function openPrivateMeetings(event: Community, times: Times = USUAL): void {
  atomic(() => {
    addPlaces(event, times.places ?? []);
    setTimes(event, times);
  });
}

export function meetingTimes(program: CommandType): void {
  program
    .command("meeting-times")
    .description("says when members can meet in private, each day of the event, and where")
    .argument("<event>", "its slug, domain or id")
    .option("--from <time>", "when the first meeting of a day can begin", readTime, USUAL.from)
    .option("--until <time>", "when the last one ends", readTime, USUAL.until)
    .option("--minutes <number>", "how long one takes", readMinutes, USUAL.minutes)
    .option("--break <number>", "minutes between two", readMinutes, USUAL.break)
    .option("--places <name...>", "tables or rooms that can be booked for it")
    .action(async (named: string, times: Times) => {
      const { from, until, minutes } = times;
      const length = moment.utc(until, TIME).diff(moment.utc(from, TIME), "minutes");
      if (minutes === 0 || length < minutes)
        throw new Error(`Between ${from} and ${until} there is no time for ${minutes} minutes.`);
      await openStoredData();
      const event = findEvent(named);
      openPrivateMeetings(event, times);
      console.log(`Members can meet from ${from} until ${until} on each day of ${event.name ?? named}.`);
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

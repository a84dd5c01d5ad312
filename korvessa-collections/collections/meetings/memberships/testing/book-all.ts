import { getCollection } from "korvessa-platform/collection/registry";
import { atomic } from "korvessa-platform/collection/tables";
import { MethodError } from "korvessa-platform/errors";
import { type RoleKey, ROLES_KEYS } from "korvessa-utilities/constants/roles";

/** Between two bookings, so that whoever starts at the same time wants each at the same moment. */
const PACE = 60;

/** Books one after the other. Answers how many were refused. */
function countRefusals<Item>(items: readonly Item[], startsAt: number, book: (item: Item) => void): number {
  return items.filter((item, index) => {
    while (Date.now() < startsAt + index * PACE);
    try {
      book(item);
      return false;
    } catch (error) {
      if (error instanceof MethodError) return true;
      throw error;
    }
  }).length;
}

const findSessions = () =>
  getCollection("meetings")
    .find({ isPrivate: null }, { sort: { name: 1 } })
    .fetch();

/** Puts every session on the agendas of people, as long as it has seats or a wait list. */
export function bookSeats(people: readonly string[], startsAt: number): number {
  const memberships = getCollection("meetings-memberships");
  return countRefusals(findSessions(), startsAt, ({ _id: meetingId, communityId }) => {
    for (const personId of people)
      // As the call of a member does it.
      atomic(
        () => {
          memberships.canCreateOrThrow({ meetingId, personId });
          memberships.upsert({ meetingId, personId }, { $set: { meetingId, personId, communityId } });
        },
        { mayRepeat: true },
      );
  });
}

/** Takes every session off the agendas of people. */
export function giveUpSeats(people: readonly string[], startsAt: number): number {
  return countRefusals(findSessions(), startsAt, ({ _id, communityId }) => {
    for (const personId of people)
      getCollection("meetings-memberships").removeBy("owner", { communityId, personId, meetingIds: [_id] });
  });
}

/** Arranges a private meeting of two in every room that is free, always at the same hour. */
export function bookRooms([personId = "", guestId = ""]: readonly string[], startsAt: number): number {
  const rooms = getCollection("resources-locations").find({}, { sort: { name: 1 } });
  const as = (key: RoleKey) => ({ rolesIds: [getCollection("meetings-roles").findOne({ key })?._id] });
  const _peopleRoles = { [personId]: as(ROLES_KEYS.REQUESTOR), [guestId]: as(ROLES_KEYS.ATTENDEE) };
  const time = { startsAt: new Date(Date.UTC(2100, 0)), duration: 30 };
  return countRefusals(rooms.fetch(), startsAt, ({ _id: locationId, communityId }) => {
    getCollection("meetings").insert({ communityId, isPrivate: true, ...time, locationId, _peopleRoles });
  });
}

export const bookings = { seats: bookSeats, leaving: giveUpSeats, rooms: bookRooms };

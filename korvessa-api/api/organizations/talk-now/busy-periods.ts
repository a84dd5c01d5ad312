/*
 * Works out when every available staff member of a booth is occupied at once. The method collects
 * the staff who are present, leaves out the hidden ones, reads the appointments of each and hands
 * them to a sweep through time that counts running meetings by person.
 */
import { hiddenPeople } from "korvessa-api/utils/access/acquaintances";
import { scoped } from "korvessa-api/utils/methods";
import { forMembers } from "korvessa-api/utils/methods/authorizable";
import { participant } from "korvessa-api/utils/methods/participant";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import { findAppointments } from "korvessa-collections/collections/meetings/appointments";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";

type Period = Readonly<{ startsAt: Date; _endsAt: Date }>;

/** The times at which everybody has something to do, in their order. */
export function sharedPeriods(people: readonly (readonly Period[])[]): Period[] {
  // Each period becomes two steps, +1 at its start and -1 at its end, which keep the index of
  // their person.
  const steps = people
    .flatMap((periods, person) =>
      periods.flatMap(({ startsAt, _endsAt }) => [
        { at: startsAt, person, change: 1 },
        { at: _endsAt, person, change: -1 },
      ]),
    )
    // One meeting after the other leaves no gap.
    .toSorted((one, other) => Number(one.at) - Number(other.at) || other.change - one.change);
  // Holds a count for each person, not just busy or free: with meetings from 9 to 12 and 10 to 11,
  // the end at 11 takes the count from 2 to 1, and the person stays busy.
  const meetings = people.map(() => 0);
  const shared: Period[] = [];
  let since: Date | undefined;
  for (const { at, person, change } of steps) {
    meetings[person] = (meetings[person] ?? 0) + change;
    const areAllBusy = meetings.every((count) => count > 0);
    // Later steps within the same busy stretch don't move its beginning.
    if (areAllBusy) since ??= at;
    else if (since) {
      // If one person's meeting ends at 10 as another's begins, the start is handled first and
      // both seem busy from 10 to 10. The comparison drops such empty stretches.
      if (since < at) shared.push({ startsAt: since, _endsAt: at });
      since = undefined;
    }
  }
  // No stretch is left open, since the last step brings the counts back to 0. Without people there
  // are no steps, and the list is empty.
  return shared;
}

const argumentSchema = schema({ organizationId: Id }).extend(scopedSchema);

/** When nobody at an organisation's booth has time. */
export const allStaffBusyPeriods = new ValidatedMethod<
  DocumentOf<typeof argumentSchema>,
  Readonly<{ _id: Period }>[] | null
>({
  name: "organizations/talkNow#allStaffBusyPeriods",
  schema: argumentSchema,
  isCleaned: true,
  isRead: true,
  authorizable: forMembers,
  mixins: [scoped],
  run({ organizationId }) {
    if (this.isSimulation) return null;
    const { communityId } = participant(this);
    const staff = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS).getPresentIds({
      organizationId,
      communityId,
    });
    // Who hides is not invited, and has no time for visitors.
    const hidden = hiddenPeople.of(communityId);
    // One person in this list without appointments is enough to make the answer empty, so whoever
    // can't be met has to be gone before the sweep.
    const present = staff.filter((id) => !hidden.includes(id));
    const busy = present.map((personId) => findAppointments(personId, communityId));
    return sharedPeriods(busy).map((period) => ({ _id: period }));
  },
});

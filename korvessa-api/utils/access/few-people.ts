import { isAdministrator } from "korvessa-api/utils/access/standing";
import { MethodError } from "korvessa-platform/errors";
import type { MethodInvocation } from "korvessa-platform/methods/invocation";
import { INVALID_ERROR } from "korvessa-utilities/constants/errors";

/** So many people somebody invites, or writes to, at once. Organisers reach everybody with campaigns. */
const MOST_PEOPLE = 100;

/** Refuses to let a member disturb half the event with one call. */
export function requireFewPeople(
  { personId, communityId, isSimulation }: MethodInvocation,
  peopleIds: unknown,
): void {
  const count = Array.isArray(peopleIds) ? peopleIds.length : 0;
  if (count <= MOST_PEOPLE || isSimulation || isAdministrator(personId, communityId)) return;
  throw new MethodError(INVALID_ERROR, `Please choose no more than ${MOST_PEOPLE} people.`);
}

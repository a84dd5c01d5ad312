import { isAdministrator } from "korvessa-api/utils/access/standing";
import { MethodError } from "korvessa-platform/errors";
import type { MethodInvocation } from "korvessa-platform/methods/invocation";
import { RateLimit } from "korvessa-platform/rate-limit";
import { textsIn } from "korvessa-utilities/common/operation";
import { INVALID_ERROR, NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";
import { uniq } from "korvessa-vendor/lodash";

/** So many people somebody invites, or writes to, at once. Organisers reach everybody with campaigns. */
const MOST_PEOPLE = 100;

/** Each of them gets a mail. */
const addressed = new RateLimit("people addressed", 200);
const addressedAgain = new RateLimit("person addressed", 10);

/** Refuses to let a member disturb half the event with one call, or fill somebody's mailbox with many. */
export function requireFewPeople(
  { personId, communityId, isSimulation }: MethodInvocation,
  given: unknown,
): void {
  const peopleIds = textsIn(given);
  if (peopleIds.length === 0 || isSimulation || isAdministrator(personId, communityId)) return;
  if (peopleIds.length > MOST_PEOPLE)
    throw new MethodError(INVALID_ERROR, `Please choose no more than ${MOST_PEOPLE} people.`);
  const others = uniq(peopleIds).filter((id) => id !== personId);
  const isAllowed =
    addressed.take(`${communityId} ${personId}`, others.length) &&
    others.every((id) => addressedAgain.take(`${communityId} ${personId} ${id}`));
  if (!isAllowed)
    throw new MethodError(
      NOT_ALLOWED_ERROR,
      "You have written to others very often. Please go on in a quarter of an hour.",
    );
}

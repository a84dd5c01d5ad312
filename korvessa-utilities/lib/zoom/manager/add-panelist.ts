/*
 * Makes a person a panelist of a webinar at the video service and writes the answer to their
 * membership. The meeting, its id at the service, the person and the email are checked in that
 * order, and a failed check throws before anything is sent or stored.
 */
import { getCollection } from "korvessa-platform/collection/registry";
import { MethodError } from "korvessa-platform/errors";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { INVALID_ERROR, NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";
import { requireMeeting, updateMembership } from "korvessa-utilities/lib/zoom/manager/helpers";
import { addPanelists } from "korvessa-utilities/lib/zoom/zoom-api";

/** Makes somebody one of those who present a webinar, and stores their way in. */
export async function addPanelist(meetingId: string, personId: string | undefined): Promise<void> {
  const { communityId, externalWebinar } = requireMeeting(
    meetingId,
    "adding panelist",
    "The meeting doesn't exist",
  );
  if (!externalWebinar?.id)
    throw new MethodError(NOT_FOUND_ERROR, "The external zoom ZEMLO id is required", { meetingId });
  const person = personId ? getCollection(COLLECTIONS_NAMES.PEOPLE).findOne(personId) : undefined;
  if (!person)
    throw new MethodError(NOT_FOUND_ERROR, "Person ID is required to add panelist.", { meetingId });
  const email = person.primaryEmail();
  // The person itself has the name of whatever event they were in first.
  const name = person.profileFor(communityId)?.getFullName() || person.getFullName();
  if (!email) {
    const details = { meetingId, panelist: { email, name } };
    throw new MethodError(INVALID_ERROR, "Email is required to add panelist.", details);
  }
  // The three ids stand after the spread, so they win over fields of the same name in the answer.
  // updateMembership uses them to select the membership, and stores the rest.
  for (const added of await addPanelists({ meetingId, communityId }, [{ email, name }]))
    updateMembership({ ...added, communityId, meetingId, personId });
}

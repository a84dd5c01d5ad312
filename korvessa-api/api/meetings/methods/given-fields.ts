import { isAdministrator } from "korvessa-api/utils/access/standing";
import { editableByMembers } from "korvessa-api/utils/access/editable";
import type { Fields } from "korvessa-platform/ejson";
import type { MethodInvocation } from "korvessa-platform/methods/invocation";
import { schema as privateMeetingForm } from "korvessa-schema/components/meetings/private-meetings/form";
import meetingSchema, { isPeopleRoles } from "korvessa-schema/models/meetings/meeting";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { omit } from "korvessa-vendor/lodash";

/** What the form of a private meeting has; who comes, and as what, follows from the invitation. */
const FORM_FIELDS = Object.keys(privateMeetingForm.definition).filter((name) => name !== "_peopleRoles");
const ARRANGED_BY_MEMBERS = [...FORM_FIELDS, "startsAt", "_timeZone", "enabledForZEMLO"];

/** Those whom a client invites. A browser that runs ahead of the server may have sent the roles instead. */
export function invitedIn({ recipientsIds, _peopleRoles }: Readonly<Fields>): readonly string[] | undefined {
  if (Array.isArray(recipientsIds)) return recipientsIds.filter((id) => typeof id === "string");
  return isPeopleRoles(_peopleRoles) ? Object.keys(_peopleRoles) : undefined;
}

/** The part of a meeting's fields that the caller may write. Administrators write all. */
export function givenFields(
  call: MethodInvocation,
  doc: Readonly<Fields>,
  labelsIds?: readonly string[],
): Fields {
  const given = omit(doc, "recipientsIds");
  const { communityId, personId, isSimulation } = call;
  if (isSimulation || !communityId || isAdministrator(personId, communityId)) return given;
  return editableByMembers(given, {
    collectionName: COLLECTIONS_NAMES.MEETINGS,
    communityId,
    schema: meetingSchema,
    fields: ARRANGED_BY_MEMBERS,
    attributes: { isUsedForPrivateItems: true },
    labelsIds,
  });
}

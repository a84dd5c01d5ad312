/*
 * Adds people to a booth's staff and takes them off again. Adding turns a person id or a list of
 * addresses into people of the account, checks them unless an administrator asks, writes the
 * memberships and then reports whom it has reached. Its checks come before the first write, so a
 * call they refuse changes no membership. Simulated calls change nothing.
 */
import { isAdministrator } from "korvessa-api/utils/access/standing";
import { scoped } from "korvessa-api/utils/methods";
import { forOrganizationStaff } from "korvessa-api/utils/methods/authorizable";
import { participant } from "korvessa-api/utils/methods/participant";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { findNamed } from "korvessa-collections/collections/users/claims";
import { getCollection } from "korvessa-platform/collection/registry";
import { MethodError } from "korvessa-platform/errors";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_ALLOWED_ERROR, NOT_FOUND_ERROR } from "korvessa-utilities/constants/errors";
import { difference } from "korvessa-vendor/lodash";

const addSchema = schema({
  organizationId: Id,
  selectedPersonId: { ...Id, optional: true },
  emails: { type: Array, optional: true, maxCount: 100 },
  "emails.$": String,
}).extend(scopedSchema);

type Addition = DocumentOf<typeof addSchema>;

/**
 * The address is set only when the person was found by one. The answer relies on it to tell which
 * addresses were unknown or are awaited.
 */
type Found = Readonly<{ personId: string; email?: string }>;

/** Only people of the account can be meant. */
function findPeople({ selectedPersonId, emails = [] }: Addition, accountId = ""): Found[] {
  const people = getCollection(COLLECTIONS_NAMES.PEOPLE);
  if (selectedPersonId) {
    if (!people.findOne({ _id: selectedPersonId, accountId }))
      throw new MethodError(NOT_FOUND_ERROR, "This person could not be found.");
    return [{ personId: selectedPersonId }];
  }
  // An address counts only if it leads to a user and that user has a person in this account.
  // Otherwise it yields nothing here and is reported as unknown later.
  const found = emails.flatMap((email) => {
    const userId = findNamed(email, accountId)?._id;
    const person = userId && people.findOne({ accountId, userId });
    return person ? { personId: person._id, email } : [];
  });
  // A call that brings neither a person nor addresses ends here too.
  if (found.length === 0)
    throw new MethodError(`Nobody was found registered with this email "${emails.join(",")}"`);
  return found;
}

/** Why the staff of a booth cannot make somebody a colleague; nothing when they can. */
function findObstacle(personId: string, communityId: string, organizationId: string): string | undefined {
  if (isAdministrator(personId, communityId)) return "Who administers the event cannot join a booth's staff.";
  // Only memberships in this event count; work for another booth at a different event is no
  // obstacle.
  const other = { communityId, personId, organizationId: { $ne: organizationId } };
  return getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS).findOne(other)
    ? "This person works for another booth. Only the event's organizers can move them to yours."
    : undefined;
}

/**
 * The names of those who were added, by which the caller sees whom an address has meant, addresses with which nobody has
 * registered, and those of people who have yet to join the event.
 */
type Added = Readonly<{ names: string[]; unknown: string[]; awaited: string[] }>;

/** Makes a chosen person, or all who have registered with some addresses, staff of the organisation. */
export const organizationsProfilesAddMember = new ValidatedMethod<Addition, Added | undefined>({
  name: "organizations/profile#addMember",
  schema: addSchema,
  isCleaned: true,
  authorizable: forOrganizationStaff,
  mixins: [scoped],
  run(given) {
    if (this.isSimulation) return undefined;
    const { communityId, personId: callerId } = participant(this);
    const { organizationId } = given;
    // Emptied when a person was chosen, so that addresses which were never looked up aren't
    // reported as unknown.
    const emails = given.selectedPersonId ? [] : (given.emails ?? []);
    const found = findPeople(given, this.accountId);
    const peopleIds = found.map(({ personId }) => personId);
    const isByOrganizers = isAdministrator(callerId, communityId);
    const staff = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS);
    if (!isByOrganizers) {
      // One obstacle refuses the whole list before anybody is added. With several people, the
      // message begins with the address it is about.
      for (const { personId, email } of found) {
        const obstacle = findObstacle(personId, communityId, organizationId);
        const whom = found.length > 1 ? `${email}: ` : "";
        if (obstacle) throw new MethodError(NOT_ALLOWED_ERROR, `${whom}${obstacle}`);
      }
      // Refuses only if nobody is new: of three people with two on the staff already, the call
      // goes through for the third.
      if (difference(peopleIds, staff.getPeopleIds({ organizationId, communityId })).length === 0)
        throw new MethodError(NOT_ALLOWED_ERROR, "This person is on your staff already.");
    }
    staff.addMembers({ communityId, organizationId, peopleIds, isByOrganizers });
    // Organisers move people. Their memberships at other booths of this event are removed, while
    // the one just added is spared by the $ne on the organisation.
    if (isByOrganizers) {
      const elsewhere = {
        communityId,
        personId: { $in: peopleIds },
        organizationId: { $ne: organizationId },
      };
      staff.remove(elsewhere, { communityId });
    }
    const profiles = getCollection(COLLECTIONS_NAMES.PEOPLE_PROFILES);
    const here = found.map(({ personId, email }) => ({
      email,
      profile: profiles.findOne({ communityId, personId, removedAt: null }),
    }));
    // Of three addresses, one of a named person in the event, one of a person without a present
    // profile and one not registered, each list gets one entry. A chosen person without a profile
    // appears in none of them, as there is no address to report.
    return {
      names: here.flatMap(({ profile }) => profile?.getFullName() || []),
      unknown: emails.filter((address) => !found.some(({ email }) => email === address)),
      awaited: here.flatMap(({ profile, email }) => (email && !profile ? email : [])),
    };
  },
});

const removeSchema = schema({ organizationId: Id, personId: Id }).extend(scopedSchema);

export const organizationsProfilesRemoveMember = new ValidatedMethod<DocumentOf<typeof removeSchema>, void>({
  name: "organizations/profile#removeMember",
  schema: removeSchema,
  isCleaned: true,
  authorizable: forOrganizationStaff,
  mixins: [scoped],
  // Makes none of the checks that adding makes; who may take people off is settled by the
  // authorisation alone.
  run({ organizationId, personId }) {
    if (this.isSimulation) return;
    const { communityId } = participant(this);
    const staff = getCollection(COLLECTIONS_NAMES.ORGANIZATIONS_MEMBERSHIPS);
    staff.removeMemberships(communityId, organizationId, [personId]);
  },
});

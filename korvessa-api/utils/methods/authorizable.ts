import { sessionOf } from "korvessa-platform/accounts/sessions";
import { getCollection } from "korvessa-platform/collection/registry";
import { type Fields, isFields } from "korvessa-platform/ejson";
import { MethodError } from "korvessa-platform/errors";
import type { MethodInvocation } from "korvessa-platform/methods/invocation";
import type { MethodMixin } from "korvessa-platform/methods/validated-method";
import { isServed } from "korvessa-api/utils/access/callers";
import { isAdministrator, isMember, isStaffOf, takesPart } from "korvessa-api/utils/access/standing";
import { Viewer } from "korvessa-api/utils/access/viewer";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { PERMISSION_DENIED_ERROR } from "korvessa-utilities/constants/errors";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";
import { collectionOf, type NamedCollection } from "./collection-of";
import { LOGIN_REQUIRED_ERROR } from "./login-required";
import { step } from "./step";

/** Says whether the caller may make this call. The argument is what the client sent. */
export type Rule = (call: MethodInvocation, argument: Readonly<Fields>) => boolean;

/** Finds in the argument, or behind it, on whom or what the call acts. What gives nothing refuses the call. */
type Extractor = (argument: Readonly<Fields>) => unknown;

type Extractors = Readonly<{
  /** The caller belongs to this community. */
  getCommunityId?: Extractor;
  /** The caller is this person, given by id or as a record, or an administrator where the person takes part. */
  getPersonId?: Extractor;
  /** The caller is one of these people, or an administrator where they all take part. */
  getPeopleIds?: Extractor;
  /** The caller is this user, or an administrator where they take part. */
  getUserId?: Extractor;
}>;

/**
 * Who may call a method, stated as its option `authorizable`. `{ loggedInOnly: true }`: whoever is signed in, as far as the
 * method's own steps let them. With false: anybody.
 */
export type Authorizable = Readonly<{ loggedInOnly?: boolean } | { extractors: Extractors }> | Rule;

const idOf = (value: unknown): string | undefined => {
  const id = isFields(value) ? value["_id"] : value;
  return typeof id === "string" && id !== "" ? id : undefined;
};

/** Any event's administrator could otherwise act for people who have nothing to do with it. */
const isAdministratorOf = ({ personId, communityId }: MethodInvocation, people: readonly string[]): boolean =>
  isAdministrator(personId, communityId) && people.every((person) => isMember(person, communityId));

const isOneOf = (call: MethodInvocation, given: readonly unknown[]): boolean => {
  const people = given.flatMap((value) => idOf(value) ?? []);
  if (people.length < given.length) return false;
  return (call.personId !== undefined && people.includes(call.personId)) || isAdministratorOf(call, people);
};

const peopleOfUser = (userId: string): string[] =>
  getCollection(COLLECTIONS_NAMES.PEOPLE)
    .find({ userId }, { fields: { _id: 1 } })
    .documents()
    .map(({ _id }) => _id);

function isUser(call: MethodInvocation, userId: string): boolean {
  if (call.userId === userId) return true;
  const people = peopleOfUser(userId);
  return people.length > 0 && isAdministratorOf(call, people);
}

/** Each extractor that a method gives must let the call pass. */
const CHECKS: Readonly<Record<keyof Extractors, (call: MethodInvocation, found: unknown) => boolean>> = {
  getCommunityId: ({ personId }, found) => isMember(personId, idOf(found)),
  getPersonId: (call, found) => isOneOf(call, [found]),
  getPeopleIds: (call, found) => Array.isArray(found) && isOneOf(call, found),
  getUserId: (call, found) => isUser(call, idOf(found) ?? ""),
};

const byExtractors =
  (extractors: Extractors): Rule =>
  (call, argument) => {
    const checks = Object.entries(CHECKS).flatMap(([name, check]) => {
      const extract = Object.entries(extractors).find(([given]) => given === name)?.[1];
      return extract ? [() => check(call, extract(argument))] : [];
    });
    return checks.length > 0 && checks.every((check) => check());
  };

/** The caller administers the community of the call. */
export const forAdministrators: Rule = (call) => new Viewer(call, call.userId).isAdministrator;

/** The caller takes part in the community of the call. */
export const forMembers: Rule = (call) => new Viewer(call, call.userId).isMember;

/** The field that says whose a document is, where it is not `personId`. */
const OWNER_FIELDS: Readonly<Record<string, string | undefined>> = {
  [COLLECTIONS_NAMES.NOTIFICATIONS]: "recipientPersonId",
  [COLLECTIONS_NAMES.WANT_TO_MEET]: "requesterId",
};

/** The ids of the documents on which a call acts: `ids`, `id`, `_id`, or that of its `selector`. */
function documentsIn({ ids, id, _id, selector }: Readonly<Fields>): readonly unknown[] {
  const single = [id, _id, isFields(selector) ? selector["_id"] : undefined];
  return [...(Array.isArray(ids) ? ids : [ids]), ...single].filter((value) => value !== undefined);
}

/** Every document that the call names is the caller's. */
export const forDocumentOwner =
  (collection: NamedCollection): Rule =>
  ({ personId }, argument) => {
    const { _name, table } = collectionOf(collection);
    const ids = [...new Set(documentsIn(argument))];
    if (!personId || !ids.every((id) => typeof id === "string")) return false;
    const owner = OWNER_FIELDS[_name ?? ""] ?? "personId";
    return table.count({ selector: { _id: { $in: ids }, [owner]: personId } }) === ids.length;
  };

/** The caller staffs the organisation that the call names, or administers the community. */
export const forOrganizationStaff: Rule = (call, { organizationId }) =>
  typeof organizationId === "string" &&
  (isStaffOf(organizationId, call.personId, call.communityId) ||
    (forAdministrators(call, {}) && takesPart(organizationId, call.communityId)));

const isForAnybody = (given: Authorizable): boolean =>
  typeof given === "object" && "loggedInOnly" in given && given.loggedInOnly === false;

function toRule(given: Authorizable): Rule {
  if (typeof given === "function") return given;
  return "extractors" in given ? byExtractors(given.extractors) : () => true;
}

/** The server's own work, such as a job, on nobody's behalf. */
const isOwnWork = ({ isInner, userId, connection }: MethodInvocation): boolean =>
  isInner === true && !userId && !connection;

/**
 * Refuses who may not make the call. In the admin site all but what anybody may do is for administrators, at the
 * supervisor everything for supervisors. The browser that runs a method ahead leaves the decision to the server.
 */
export default function authorizable(given: Authorizable): MethodMixin {
  const rule = toRule(given);
  const allows: Rule = isForAnybody(given)
    ? () => true
    : (call, argument) =>
        Boolean(call.userId) && (!isAdmin || forAdministrators(call, argument)) && rule(call, argument);
  return step((call, argument, next) => {
    if (call.isSimulation || isOwnWork(call) || (isServed(call) && allows(call, argument)))
      return next?.(argument);
    // They are a visitor in this event alone.
    if (!call.userId && sessionOf(call.connection) !== undefined)
      throw new MethodError(
        LOGIN_REQUIRED_ERROR,
        "You have signed in to another event. Please sign in here too.",
      );
    throw new MethodError(PERMISSION_DENIED_ERROR, "You are not allowed to do this.");
  });
}

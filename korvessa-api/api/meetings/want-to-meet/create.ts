/*
 * Adding to the list of people and organisations somebody wants to meet passes a size check and a
 * permission check before a record is created. The permission check needs to know who is being
 * asked for, so the requestee is looked up first as a person and then as an organisation within
 * the caller's event. Uniqueness rests on the pair of requestee and requester, and a repeated pair
 * is set not to throw.
 */
import { creatable, scoped } from "korvessa-api/utils/methods";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { permissable } from "korvessa-api/utils/methods/permissable";
import { step } from "korvessa-api/utils/methods/step";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import { MethodError } from "korvessa-platform/errors";
import createSchema from "korvessa-schema/api/meetings/want-to-meet/create";
import type { DocumentOf } from "korvessa-platform/schema/schema";
import { memberOf } from "korvessa-utilities/common/operation";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { INVALID_ERROR } from "korvessa-utilities/constants/errors";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";

/** A person as they take part in the event, else an organisation. */
function findRequestee(id: unknown, communityId: string | undefined): object | null {
  // The id comes from the caller's document and may be anything; what is not text never reaches a
  // query.
  if (typeof id !== "string") return null;
  // Both lookups share these conditions, so a profile from another event or a removed one is not
  // found.
  const own = { communityId, removedAt: null };
  return (
    collectionHere(COLLECTIONS_NAMES.PEOPLE_PROFILES).findOne({ ...own, personId: id }) ??
    collectionHere(COLLECTIONS_NAMES.ORGANIZATIONS_PROFILES).findOne({ ...own, organizationId: id }) ??
    null
  );
}

/** Each request that changes its place moves all others. */
const MOST_REQUESTS = 500;

/**
 * The count is taken before the new request is stored: with 499 on the list one more passes and
 * makes 500, and with 500 the next is refused. Removed requests do not count. A simulation skips
 * the check and leaves the answer to the server.
 */
const whileListIsShort = step((call, argument, next) => {
  const own = { requesterId: call.personId, communityId: call.communityId, removedAt: null };
  if (!call.isSimulation && getCollection(COLLECTIONS_NAMES.WANT_TO_MEET).find(own).count() >= MOST_REQUESTS)
    throw new MethodError(INVALID_ERROR, `Nobody can meet more than ${MOST_REQUESTS} people.`);
  return next?.(argument);
});

/** Puts a person or an organisation on the caller's list of whom they would like to meet; once each. */
export const wantToMeetCreate = new ValidatedMethod<DocumentOf<typeof createSchema>, string | null>({
  name: "meetings/wantToMeet#create",
  schema: createSchema,
  authorizable: { extractors: { getPersonId: ({ doc }) => memberOf(doc, "requesterId") } },
  mixins: [
    creatable(COLLECTIONS_NAMES.WANT_TO_MEET, {
      uniqBy: ["requesteeId", "requesterId"],
      uniqByThrows: false,
      serverOnly: true,
    }),
    whileListIsShort,
    permissable({
      target: TARGET_ROLES.WANT_TO_MEET,
      can: CRUD.CREATE,
      group: GROUPS.PRIVATE_MEETINGS,
      // This has to stay a method and not become an arrow function, since it reads the event from
      // this. The requestee is null when neither kind of profile matches.
      getContext({ doc }) {
        return { requestee: findRequestee(memberOf(doc, "requesteeId"), this.communityId) };
      },
    }),
    scoped,
  ],
});

/*
 * Removing requests is open to two kinds of caller: the owner of the requests, or an administrator
 * whose event holds each of them. The two rules are tried in that order, and the permission for
 * private meetings is configured beside them.
 */
import { destroyable, scoped } from "korvessa-api/utils/methods";
import { forAdministrators, forDocumentOwner, type Rule } from "korvessa-api/utils/methods/authorizable";
import { permissable } from "korvessa-api/utils/methods/permissable";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { getCollection } from "korvessa-platform/collection/registry";
import type { Scope } from "korvessa-schema/types/helpers/method-create";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { CRUD, GROUPS, TARGET_ROLES } from "korvessa-utilities/constants/permissions";

type Argument = Scope & { ids?: string[] | undefined };

const ownRequests = forDocumentOwner(COLLECTIONS_NAMES.WANT_TO_MEET);

/** Administrators look after the lists of their own event alone. */
const requestsOfEvent: Rule = (call, argument) => {
  // Anything but an array is treated as an empty list, which the check below accepts for an
  // administrator.
  const ids = Array.isArray(argument["ids"]) ? argument["ids"] : [];
  const { communityId } = call;
  const requests = getCollection(COLLECTIONS_NAMES.WANT_TO_MEET);
  // One id that is not text, or that belongs to another event, refuses the whole call: of three
  // ids with one from elsewhere, none is accepted.
  return (
    forAdministrators(call, argument) &&
    ids.every((_id) => typeof _id === "string" && requests.findOne({ _id, communityId }) !== undefined)
  );
};

/** Takes requests off the caller's list. */
export const wantToMeetRemove = new ValidatedMethod<Argument, void>({
  name: "meetings/wantToMeet#remove",
  validate: null,
  // The administrator's rule, with its lookup for each id, runs only when the ownership rule has
  // not already agreed.
  authorizable: (call, argument) => ownRequests(call, argument) || requestsOfEvent(call, argument),
  mixins: [
    destroyable(COLLECTIONS_NAMES.WANT_TO_MEET),
    permissable({
      target: TARGET_ROLES.WANT_TO_MEET,
      can: CRUD.DESTROY,
      group: GROUPS.PRIVATE_MEETINGS,
    }),
    scoped,
  ],
});

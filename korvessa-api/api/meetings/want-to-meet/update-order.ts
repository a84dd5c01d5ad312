/*
 * Moving a request renumbers the list it belongs to. The step finds the request by its id, checks
 * whose it is, puts it at the wanted place among the others and writes back the orders that
 * differ. It ends the chain itself and calls no further step.
 */
import { scoped } from "korvessa-api/utils/methods";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { participant } from "korvessa-api/utils/methods/participant";
import { step } from "korvessa-api/utils/methods/step";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import without from "korvessa-collections/helpers/without";
import { atomic } from "korvessa-platform/collection/tables";
import { MethodError } from "korvessa-platform/errors";
import { type DocumentOf, Id, Integer, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";
import { isAdmin } from "korvessa-utilities/lib/admin/is-admin";

/**
 * There is no upper limit: a target beyond the end puts the request last, because toSpliced cuts
 * the start down to the length.
 */
const place = { type: Integer, min: 0 } as const;

const argumentSchema = schema({ _id: Id, sourceOrder: place, targetOrder: place }).extend(scopedSchema);

/** The request itself moves, also when the list has changed since the client saw it at its place. */
const reorder = step((call, { _id, targetOrder }) => {
  const { communityId, personId } = participant(call);
  const requests = collectionHere(COLLECTIONS_NAMES.WANT_TO_MEET);
  // The new orders are worked out from the list as read here, so reading and writing belong in one
  // block.
  atomic(() => {
    const moved = requests.findOne({ _id, communityId, removedAt: null });
    // A missing request and somebody else's get the same error.
    if (!moved || (!isAdmin && moved.requesterId !== personId)) throw new MethodError(NOT_ALLOWED_ERROR);
    // The list is that of the request's owner, who need not be the caller.
    const all = requests.findBy("personId", { personId: moved.requesterId, communityId }).fetch();
    const others = without(all, moved);
    // The target counts places in the list without the moved request. From A, B, C, D, moving D to
    // 1 gives A, D, B, C: D, B and C are written as 1, 2 and 3, and A keeps 0 without a write.
    others.toSpliced(Number(targetOrder), 0, moved).forEach((request, order) => {
      if (request.order !== order) requests.update(request._id, { $set: { order } }, { communityId });
    });
  });
});

/** Moves a request to another place in its owner's list. */
const updateOrder = new ValidatedMethod<DocumentOf<typeof argumentSchema>, void>({
  name: "meetings/wantToMeet#updateOrder",
  schema: argumentSchema,
  authorizable: { loggedInOnly: true },
  isCleaned: true,
  mixins: [reorder, scoped],
});

export default updateOrder;

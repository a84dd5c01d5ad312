/*
 * Removes the caller's memberships in the listed meetings, unless they were checked in to one of
 * them. The check covers the whole list before anything is removed, so with two meetings and
 * attendance at the second, the first stays on the agenda as well.
 */
import { scoped } from "korvessa-api/utils/methods";
import { collectionHere } from "korvessa-api/utils/methods/collection-of";
import { participant } from "korvessa-api/utils/methods/participant";
import { ValidatedMethod } from "korvessa-api/utils/methods/validated-method";
import { MethodError } from "korvessa-platform/errors";
import { type DocumentOf, Id, schema } from "korvessa-platform/schema/schema";
import { scopedSchema } from "korvessa-schema/types/helpers/scoped";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { NOT_ALLOWED_ERROR } from "korvessa-utilities/constants/errors";

const argumentSchema = schema({ personId: Id, meetingIds: Array, "meetingIds.$": Id }).extend(scopedSchema);

/** Takes meetings off the caller's own agenda, whomever they name. */
const membershipsDestroy = new ValidatedMethod<DocumentOf<typeof argumentSchema>, void>({
  name: "meetings/memberships#destroy",
  schema: argumentSchema,
  isCleaned: true,
  authorizable: { extractors: { getPersonId: ({ personId }) => personId } },
  mixins: [scoped],
  run({ meetingIds }) {
    // The person named in the argument serves only the authorization. Both the search and the
    // removal take person and community from the call itself, so an administrator who names
    // somebody else does not touch that person's agenda.
    const owner = participant(this);
    const memberships = collectionHere(COLLECTIONS_NAMES.MEETINGS_MEMBERSHIPS);
    // Their attendance and credits would go too.
    if (memberships.findOne({ ...owner, meetingId: { $in: meetingIds }, checkedInAt: { $ne: null } }))
      throw new MethodError(
        NOT_ALLOWED_ERROR,
        "You were checked in to this session. It stays on your agenda.",
      );
    memberships.removeBy("owner", { ...owner, meetingIds });
  },
});

export default membershipsDestroy;
